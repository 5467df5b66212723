/*
 * Checks files, settings, sound and other services by what they leave behind: bytes on disk, exit
 * codes, recorded calls and the state of SDL_mixer. Each file test works in the folders that its
 * fixture provides. Settings are kept in memory once read, so tests that depend on reading the
 * file run one side in a child process. Tasks and calls are checked for their order as well as
 * their results.
 */
#include <SDL_mixer.h>

#include <filesystem>
#include <string>
#include <thread>
#include <vector>

#include "platform/GameThread.h"
#include "platform/services/Audio.h"
#include "platform/services/Clock.h"
#include "platform/services/Java.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/GameFolders.h"

namespace platform {
namespace {

class Services : public GameFolders {};

TEST_F(Services, AFailedReplacementKeepsTheOldFile) {
    const std::string path = writable + "save";
    ASSERT_TRUE(Files::replaceFile(path, bytesOf("old")));
    // A folder stands where the new content would be written first.
    ASSERT_TRUE(Files::createFolder(path + ".new/x"));

    EXPECT_FALSE(Files::replaceFile(path, bytesOf("new")));
    EXPECT_EQ(Files::readFile(path), bytesOf("old"));
}

TEST_F(Services, ContentThatHasNotReachedTheDiskReplacesNothing) {
    const std::string path = writable + "save";
    ASSERT_TRUE(Files::replaceFile(path, bytesOf("old")));
    std::filesystem::create_symlink("/dev/null", path + ".new");  // takes every byte, but can't be synced

    EXPECT_FALSE(Files::replaceFile(path, bytesOf("new")));
    EXPECT_EQ(Files::readFile(path), bytesOf("old"));
    // The same call failed a moment ago, so it can succeed only if that failure has cleared the
    // link away.
    EXPECT_TRUE(Files::replaceFile(path, bytesOf("new")));
}

TEST_F(Services, FilesAndFoldersAreToldApart) {
    ASSERT_TRUE(Files::createFolder(writable + "a/b"));
    EXPECT_TRUE(Files::createFolder(writable + "a/b/"));
    EXPECT_FALSE(Files::fileExists(writable + "a/b"));
    EXPECT_FALSE(Files::readFile(writable + "a/b"));
    EXPECT_FALSE(Files::removeFile(writable + "a/b"));

    writePackage("empty", {});
    // An empty file gives an empty buffer, which differs from the missing value that a folder gave
    // above.
    EXPECT_EQ(Files::readPackageFile("empty"), ByteBuffer());
    EXPECT_FALSE(Files::createFolder(package + "empty"));
}

TEST_F(Services, SettingsOutliveTheProcess) {
    // Another process writes, so that this one can only know the file.
    EXPECT_EXIT(
        {
            Settings& settings = Settings::Instance();
            settings.setString("name", "좀비 \"Z\"");
            settings.setInt("level", -7);
            settings.setBool("done", true);
            settings.setData("login", {0, 1, 0x80, 0xFF});
            settings.setInt("gone", 1);
            settings.remove("gone");
            std::exit(0);
        },
        ::testing::ExitedWithCode(0), "");

    // The child's changes to memory are lost with it, so whatever is found here was stored in the
    // file before it exited.
    const Settings& settings = Settings::Instance();
    EXPECT_EQ(settings.getString("name"), "좀비 \"Z\"");
    EXPECT_EQ(settings.getInt("level"), -7);
    EXPECT_TRUE(settings.getBool("done"));
    EXPECT_EQ(settings.getData("login"), ByteBuffer({0, 1, 0x80, 0xFF}));
    EXPECT_EQ(settings.getInt("gone", 3), 3);
    EXPECT_EQ(settings.getString("level", "of another type"), "of another type");
}

TEST_F(Services, SettingsAreWrittenForAChangeOnly) {
    const std::string path = writable + "settings.json";
    Settings& settings = Settings::Instance();
    settings.setInt("level", 1);
    // With the file gone, its return is the sign that a change was written.
    ASSERT_TRUE(Files::removeFile(path));

    settings.setInt("level", 1);
    settings.remove("gone");
    EXPECT_FALSE(Files::fileExists(path));
    settings.remove("level");
    EXPECT_TRUE(Files::fileExists(path));
}

TEST_F(Services, DamagedSettingsCountAsEmpty) {
    // A cut object, valid JSON that is no object, and very deep nesting. The child exits with 5 +
    // 2 = 7 if a falls back to its default; had the 1 been read, the code would be 3.
    for (const std::string& damaged :
         {std::string("{\"a\": 1"), std::string("[1]"), std::string(5000, '[')}) {
        ASSERT_TRUE(Files::replaceFile(writable + "settings.json", bytesOf(damaged)));
        EXPECT_EXIT(
            {
                Settings::Instance().setInt("b", 2);
                std::exit(Settings::Instance().getInt("a", 5) + Settings::Instance().getInt("b"));
            },
            ::testing::ExitedWithCode(7), "");
    }
}

TEST(GameThread, RunsTasksInOrderAndLeavesNewOnesForTheNextFrame) {
    // The tasks come from another thread, and join() makes sure that both are waiting before the
    // first round. The third is handed in while that round runs.
    std::vector<int> ran;
    std::thread([&] {
        GameThread::runNextFrame([&] {
            ran.push_back(1);
            GameThread::runNextFrame([&] { ran.push_back(3); });
        });
        GameThread::runNextFrame([&] { ran.push_back(2); });
    }).join();

    GameThread::runWaiting();
    EXPECT_EQ(ran, std::vector({1, 2}));
    GameThread::runWaiting();
    EXPECT_EQ(ran, std::vector({1, 2, 3}));
}

TEST(Clock, StandsStillUntilItIsMoved) {
    Clock::stopAt(1'000);
    Clock::advance(16);
    EXPECT_EQ(Clock::now(), 1'016);
}

TEST(Java, AnswersKnownMethodsAndKeepsCallsOnlyWhenAsked) {
    Java java;
    java.call("app/Other", "early", "()V");
    EXPECT_TRUE(java.calls.empty());

    java.keepsCalls = true;
    // The signature is part of the key, so the same method name without the int finds no answer.
    // This answer calls Java itself, while the outer call is still going on.
    java.answer("app/Device", "name", "(I)Ljava/lang/String;",
                [&](const JavaArguments& arguments) -> JavaValue {
                    java.call("app/Other", "missing", "()V");
                    return "device " + std::to_string(std::get<int>(arguments[0]));
                });

    EXPECT_EQ(java.call("app/Device", "name", "(I)Ljava/lang/String;", {4}), JavaValue("device 4"));
    EXPECT_EQ(java.call("app/Device", "name", "()Ljava/lang/String;"), std::nullopt);
    // The outer call is noted before its answer runs, so the inner one comes second and the
    // unanswered one third.
    ASSERT_EQ(java.calls.size(), 3u);
    EXPECT_EQ(java.calls[1].method, "missing");
}

// A RIFF file of 8-bit silence.
ByteBuffer wave(uint8_t seconds) {
    const uint32_t rate = 8000;
    const uint32_t size = rate * seconds;
    ByteBuffer file;
    const auto text = [&](std::string_view part) { file.insert(file.end(), part.begin(), part.end()); };
    // Writes the low byte first: 8000 is 0x1F40 and goes out as 40 1F 00 00.
    const auto number = [&](uint32_t value, int bytes) {
        for (; bytes > 0; --bytes, value >>= 8) file.push_back(static_cast<uint8_t>(value));
    };
    text("RIFF"), number(36 + size, 4), text("WAVEfmt "), number(16, 4);
    number(1, 2), number(1, 2), number(rate, 4), number(rate, 4), number(1, 2), number(8, 2);
    text("data"), number(size, 4);
    file.resize(file.size() + size, 0x80);
    return file;
}

class Sound : public Services {
protected:
    Audio& audio = Audio::Instance();
};

TEST_F(Sound, IsLoadedByItsContent) {
    // The name says mp3 but the content is a wave, so loading by the extension would fail.
    writePackage("effect.mp3", wave(5));
    audio.playEffect("effect.mp3");
    EXPECT_EQ(Mix_Playing(-1), 1);
    audio.unloadEffect("effect.mp3");
    EXPECT_EQ(Mix_Playing(-1), 0);

    writePackage("music.mp3", wave(5));
    audio.preloadMusic("music.mp3");
    audio.playMusic(package + "music.mp3", true);
    EXPECT_TRUE(Mix_PlayingMusic());
    audio.stopMusic();
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(Sound, IsSilentForAFileThatIsNone) {
    writePackage("text.mp3", bytesOf("no sound"));
    for (const char* name : {"text.mp3", "missing.mp3"}) {
        audio.playEffect(name);
        audio.playMusic(name, false);
    }
    EXPECT_EQ(Mix_Playing(-1), 0);
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(Sound, ChangesTheVolumeOfWhatIsPlaying) {
    writePackage("effect.wav", wave(5));
    audio.playEffect("effect.wav");
    audio.setEffectsVolume(0.5f);
    // The first effect takes channel 0. A volume of -1 changes nothing and returns the current
    // one.
    EXPECT_EQ(Mix_Volume(0, -1), MIX_MAX_VOLUME / 2);
}

}  // namespace
}  // namespace platform
