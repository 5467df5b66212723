/*
 * Runs the game as a desktop program: options are read, the phone's services are prepared, a
 * server is chosen, the application launches and the frames run. Within a frame, events come
 * first, then visibility, the director's turn, the wait for the server in headless runs, and the
 * script. A standard exception from any of these steps reaches main, which prints its text and
 * exits with a failure status.
 */
#define SDL_MAIN_HANDLED
#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <optional>
#include <stdexcept>

#include "app/AppDelegate.h"
#include "desktop/ChooseServer.h"
#include "desktop/FramePace.h"
#include "desktop/Options.h"
#include "desktop/SampleStore.h"
#include "desktop/ScriptPlayer.h"
#include "desktop/ServerWait.h"
#include "desktop/Visibility.h"
#include "engine/KSRandomUtility.h"
#include "platform/Director.h"
#include "platform/sdk/Community.h"
#include "platform/sdk/PlayGames.h"
#include "platform/services/Clock.h"
#include "platform/services/Files.h"
#include "platform/services/Java.h"
#include "platform/services/Settings.h"

using namespace platform;

namespace {

void prepareFolders(const Options& options) {
    Files::setFolders(options.package, options.data);
    for (const std::string& folder : {options.data, options.shots}) {
        if (!Files::createFolder(folder)) throw std::runtime_error("can't write to " + folder);
    }

    // The sample has one set of pictures, the finer one.
    if (Settings::Instance().getString("LOWGRAPHIC").empty())
        Settings::Instance().setString("LOWGRAPHIC", "HIGH");
}

void answerJavaCalls() {
    Java::Instance().answer("com/Veltra/lib/MailUrlManager", "openUrl", "(Ljava/lang/String;)V",
                            [](const JavaArguments& arguments) {
                                SDL_OpenURL(std::get<std::string>(arguments.at(0)).c_str());
                                return JavaValue();
                            });
}

void preparePhone(const Options& options) {
    if (options.headless) {
        // SDL reads this when its audio starts, so it has to be set before the application
        // launches.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        // POSIX offsets count westward, so KST-9 is nine hours ahead of UTC. The device's zone
        // then agrees with the game's own UTC+9.
        setenv("TZ", "KST-9", 1);
        Clock::stopAt(FramePace::headlessStart.count());
    } else {
        answerJavaCalls();
    }
    SampleStore::open();
    PlayGames::Instance().player = {"sample", "Sample"};
    Community::Instance().playerId = "community";
    prepareFolders(options);
}

void runFrames(const Options& options, Application& application, std::optional<ScriptPlayer>& script) {
    Director& director = Director::Instance();
    FramePace pace(options.headless);
    Visibility visibility(application);
    ServerWait serverWait;
    // The limit is tested before a frame runs: 0 runs none, 3 runs frames 0, 1 and 2.
    for (int frame = 0; frame != options.frames && !director.hasEnded(); ++frame) {
        if (!director.view()->readEvents()) break;
        visibility.follow();
        director.turn(pace.next());
        // Before the script, so that its orders never overtake a request.
        if (options.headless) serverWait.pass();
        if (script) script->afterFrame();
        // Returning here skips stopEarly below, which is for a loop that ended with the script
        // unfinished.
        if (script && script->isAtEnd()) return;
    }
    if (script) script->stopEarly("the game stopped before the script was through");
}

void play(const Options& options) {
    preparePhone(options);
    // The script borrows a raw pointer to the server, so the server is declared first and
    // destroyed after it.
    const std::unique_ptr<SampleServer> server = chooseServer(options);
    std::optional<ScriptPlayer> script;
    if (!options.script.empty()) script.emplace(options.script, options.shots, server.get());

    AppDelegate application;
    View::wish = {options.width, options.height, options.headless, application.surfaceAttributes()};
    if (!application.didFinishLaunching()) throw std::runtime_error("the game doesn't start");
    // Seeding after the launch replaces any seed set during it and discards the effect of numbers
    // drawn by then.
    if (options.seed) KSRandomUtility::changeRandomSeed(*options.seed);
    // SDL gives null until its video is initialised, and a string_view can't be built from null,
    // so this check belongs after the launch.
    if (!options.headless && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")
        throw std::runtime_error("there is no display to play on (see --headless)");

    runFrames(options, application, script);
}

}  // namespace

int main(int count, char** arguments) {
    int status = EXIT_SUCCESS;
    try {
        const Options options = Options::read(count, arguments);
        if (options.help) {
            std::fputs(Options::usage, stdout);
        } else {
            play(options);
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        status = EXIT_FAILURE;
    }

    // Nothing is torn down: threads of the phone's services may still be at work.
    std::fflush(nullptr);
    // _Exit flushes no streams, hence the fflush before it.
    std::_Exit(status);
}
