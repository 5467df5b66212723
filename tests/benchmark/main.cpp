// Runs the benchmarks inside a game that has started without a display and shows no screen.
//
//     cmake --build build/run --target benchmarks && build/run/benchmarks

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/AppDelegate.h"
#include "platform/services/Files.h"

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return EXIT_FAILURE;

    const std::string writable =
        std::filesystem::temp_directory_path() / ("harrowline2-benchmark-" + std::to_string(getpid()) + "/");
    platform::Files::createFolder(writable);
    platform::Files::setFolders(CONTENT_FOLDER, writable);
    platform::View::wish.headless = true;
    setenv("SDL_AUDIODRIVER", "dummy", 1);

    AppDelegate application;
    if (!application.didFinishLaunching()) return EXIT_FAILURE;
    LobbyManager::Instance()->release();

    benchmark::RunSpecifiedBenchmarks();
    std::filesystem::remove_all(writable);
}
