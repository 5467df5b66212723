/*
 * Checks which effects KSSound starts and when, by asking SDL_mixer how many channels play.
 * KSSound is a single object for all tests, and its guards run down only through delayProc().
 */
#include "engine/KSSound.h"

#include <SDL_mixer.h>

#include "engine/drawing/KSGraphics.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/GameFolders.h"

namespace {

class KSSoundTest : public GameFolders {
protected:
    KSSoundTest() {
        platform::Files::setFolders(CONTENT_FOLDER, writable);
        for (int i = 0; i < 12; ++i) {
            // Twelve downloads with the same content, since only their names have to differ.
            writeDownload(std::to_string(i) + ".mp3", *platform::Files::readPackageFile("res/Sound/bg3.mp3"));
        }
    }

    KSSound& sound = *KSSound::Instance();
};

TEST_F(KSSoundTest, TheSameEffectWaitsForItsGuard) {
    sound.playEffect("0.mp3");
    sound.playEffect("0.mp3");
    EXPECT_EQ(Mix_Playing(-1), 1);

    // Each call takes off one frame's time: the guard still holds after 0.16 seconds and is over
    // after 0.32.
    KSGraphics::Instance()->frameTime = 0.16f;
    sound.delayProc();
    EXPECT_FALSE(sound.canPlay("0.mp3"));
    sound.delayProc();
    EXPECT_TRUE(sound.canPlay("0.mp3"));
}

TEST_F(KSSoundTest, MoreEffectsThanGuardsPlayAtOnce) {
    for (int i = 0; i < 12; ++i) sound.playEffect(std::to_string(i) + ".mp3");
    EXPECT_EQ(Mix_Playing(-1), 12);
    sound.freeAllEffect();
    EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST_F(KSSoundTest, SwitchesAreKeptAndSilenceWhatPlays) {
    sound.init();
    EXPECT_TRUE(sound.isMusicOn());
    EXPECT_TRUE(sound.isEffectOn());

    sound.playEffect("0.mp3");
    sound.setEffect(false);
    // A volume of -1 only asks for the present one.
    EXPECT_EQ(Mix_Volume(0, -1), 0);
    sound.playEffect("1.mp3");
    EXPECT_EQ(Mix_Playing(-1), 2);  // still started, unheard

    platform::Settings::Instance().setString("MUSIC", "OFF");
    sound.init();
    EXPECT_FALSE(sound.isMusicOn());
    // Effects stay off through init(), because setEffect() has stored the switch.
    EXPECT_FALSE(sound.isEffectOn());
}

TEST_F(KSSoundTest, OnlyDownloadedEffectsPlay) {
    // The package has this piece, but effects are looked for among the downloads.
    EXPECT_FALSE(sound.loadEffect("bg3.mp3"));
    EXPECT_TRUE(sound.loadEffect("0.mp3"));
}

}  // namespace
