// Runs the benchmarks inside a game that has started without a display and shows no screen.
// The sample server waits for those that log in.
//
//     cmake --build build/run --target benchmarks && build/run/benchmarks

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/AppDelegate.h"
#include "desktop/ChooseServer.h"
#include "desktop/FramePace.h"
#include "platform/services/Clock.h"
#include "platform/services/Files.h"
#include "platform/services/Settings.h"
#include "tests/benchmark/SampleGame.h"

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return EXIT_FAILURE;

    Options options;
    options.headless = options.advanced = true;
    options.data =
        std::filesystem::temp_directory_path() / ("harrowline2-benchmark-" + std::to_string(getpid()) + "/");
    platform::Files::createFolder(options.data);
    platform::Files::setFolders(options.package, options.data);
    platform::Settings::Instance().setString("LOWGRAPHIC", "HIGH");
    platform::Clock::stopAt(FramePace::headlessStart.count());
    const auto server = chooseServer(options);
    platform::View::wish.headless = true;
    setenv("SDL_AUDIODRIVER", "dummy", 1);

    AppDelegate application;
    if (!application.didFinishLaunching()) return EXIT_FAILURE;
    LobbyManager::Instance()->release();

    SampleGame::server = server.get();
    benchmark::RunSpecifiedBenchmarks();
    std::filesystem::remove_all(options.data);
}
