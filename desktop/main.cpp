#define SDL_MAIN_HANDLED
#include <SDL.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <stdexcept>
#include <thread>
#include <utility>

#include "app/AppDelegate.h"
#include "desktop/Options.h"
#include "desktop/SampleServer.h"
#include "desktop/SampleStore.h"
#include "desktop/ScriptPlayer.h"
#include "engine/KSRandomUtility.h"
#include "engine/files/KSDownloadManager.h"
#include "net/NetworkManager.h"
#include "platform/Director.h"
#include "platform/sdk/PlayGames.h"
#include "platform/services/Clock.h"
#include "platform/services/Files.h"
#include "platform/services/Java.h"
#include "platform/services/Settings.h"

using namespace platform;
using namespace std::chrono;

namespace {

// Runs without a display all start at this moment.
constexpr microseconds headlessStart = sys_days{2024y / January / 1}.time_since_epoch();

// Keeps the frames apart: by the wall clock in a window, by the game's own clock
// without a display, where each frame takes 1/60 s whatever it costs.
class FramePace {
public:
    explicit FramePace(bool headless) : headless(headless) {}

    // Waits until the next frame is due. Returns the seconds since the last one.
    float next() {
        if (headless) {
            ++frame;
            Clock::stopAt(headlessStart.count() + frame * 1'000'000 / 60);
            return 1.0f / 60;
        }
        const auto interval =
            duration_cast<steady_clock::duration>(duration<double>(Director::Instance().frameInterval()));
        due += interval;
        std::this_thread::sleep_until(due);
        const auto now = steady_clock::now();
        if (now - due > interval) due = now;  // too late to catch up
        return duration<float>(now - std::exchange(last, now)).count();
    }

private:
    bool headless;
    int64_t frame = 0;
    steady_clock::time_point last = steady_clock::now();
    steady_clock::time_point due = last;
};

// Holds frames back while the game waits for its server, so that runs without a display
// don't depend on how fast that is. A silent server holds up one frame, not each.
class ServerWait {
public:
    void pass() {
        const auto end = steady_clock::now() + 2s;
        while (isAnswerDue()) {
            if (givenUp) return;
            std::this_thread::sleep_for(1ms);
            givenUp = steady_clock::now() > end;
        }
        givenUp = false;
    }

private:
    static bool isAnswerDue() {
        return NetworkManager::Instance()->isReplyDue() || KSDownloadManager::Instance()->isAtWork();
    }

    bool givenUp = false;
};

// Tells the game when its window goes out of sight and comes back, as a phone does.
class Visibility {
public:
    explicit Visibility(Application& application) : application(application) {}

    void follow() {
        const uint32_t flags = SDL_GetWindowFlags(SDL_GL_GetCurrentWindow());
        const bool visible = !(flags & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
        if (visible == wasVisible) return;
        wasVisible = visible;
        visible ? application.willEnterForeground() : application.didEnterBackground();
    }

private:
    Application& application;
    bool wasVisible = true;
};

std::optional<ScriptPlayer> openScript(const Options& options) {
    if (options.script.empty()) return {};
    std::ifstream file(options.script);
    if (!file) throw std::runtime_error("can't read " + options.script);
    return ScriptPlayer(options.script, file, options.shots);
}

void prepareFolders(const Options& options) {
    Files::setFolders(options.package, options.data);
    for (const std::string& folder : {options.data, options.shots}) {
        if (!Files::createFolder(folder)) throw std::runtime_error("can't write to " + folder);
    }

    // The sample has one set of pictures, the finer one.
    if (Settings::Instance().getString("LOWGRAPHIC").empty())
        Settings::Instance().setString("LOWGRAPHIC", "HIGH");
}

SampleServer startServer(const Options& options) {
    std::vector<std::string> words = {"--patch", CONTENT_FOLDER "../patch", "--accounts",
                                      options.data + "accounts.json"};
    if (options.headless)
        words.insert(words.end(), {"--time", std::to_string(duration_cast<seconds>(headlessStart).count())});
    return SampleServer(words);
}

// The game reads its servers' addresses from its settings.
void useServer(const SampleServer& server) {
    Settings& settings = Settings::Instance();
    settings.setString("LOGIN_HOST", "127.0.0.1");
    settings.setInt("LOGIN_PORT", server.gamePort);
    settings.setString("DOWNLOAD_LOGIN", server.downloadLogin);
}

void answerJavaCalls() {
    Java::Instance().answer("com/Veltra/lib/MailUrlManager", "openUrl", "(Ljava/lang/String;)V",
                            [](const JavaArguments& arguments) {
                                SDL_OpenURL(std::get<std::string>(arguments.at(0)).c_str());
                                return JavaValue();
                            });
}

void play(const Options& options) {
    std::optional<ScriptPlayer> script = openScript(options);
    if (options.headless) {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        setenv("TZ", "KST-9", 1);
        Clock::stopAt(headlessStart.count());
    } else {
        answerJavaCalls();
    }
    SampleStore::open();
    PlayGames::Instance().player = {"sample", "Sample"};
    prepareFolders(options);
    const SampleServer server = startServer(options);
    useServer(server);

    AppDelegate application;
    View::wish = {options.width, options.height, options.headless, application.surfaceAttributes()};
    if (!application.didFinishLaunching()) throw std::runtime_error("the game doesn't start");
    if (options.seed) KSRandomUtility::changeRandomSeed(*options.seed);

    Director& director = Director::Instance();
    if (!options.headless && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")
        throw std::runtime_error("there is no display to play on (see --headless)");

    FramePace pace(options.headless);
    Visibility visibility(application);
    ServerWait serverWait;
    for (int frame = 0; frame != options.frames && !director.hasEnded(); ++frame) {
        if (!director.view()->readEvents()) break;
        visibility.follow();
        if (options.headless) serverWait.pass();
        director.turn(pace.next());
        if (script) script->afterFrame();
        if (script && script->isAtEnd()) return;
    }
    if (script) script->stopEarly("the game stopped before the script was through");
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
    std::_Exit(status);
}
