/*
 * Writes small dialogues as table files, runs them in the lobby and reads the result off the
 * labels that are drawn. start() stores the lines as dialogue 900 and opens it; frames and taps
 * then drive it as a player would. Two things tell how it ended: the count in ended, raised by the
 * post action, and tutorialMode, which locks the screen beneath and must be freed at the end.
 */
#include "Classes/Game/Dialogue/DialogueManager.h"

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/PopupManager.h"
#include "platform/graphics/Label.h"
#include "tests/fixtures/GameTest.h"
#include "tests/fixtures/TableFile.h"

class DialogueTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        dialogue = DialogueManager::Instance();
    }

    struct Line {
        std::string text;
        int face;  // 0: the figure 0
        int side = 0;
    };

    // In the lobby, as its screens do it.
    void start(const std::vector<Line>& lines) {
        std::vector<std::vector<int>> numbers;
        std::vector<std::vector<std::string>> texts;
        for (const Line& line : lines) {
            numbers.push_back({0, line.face, line.side, 0});
            texts.push_back({line.text});
        }
        writeDownload("dialogue900_kr.dat", TableFile::grid(numbers, texts));
        // The file has to exist by now, as init() opens the dialogue of this number. The flag
        // tells a dialogue, false, from a tutorial, true.
        dialogue->init(900, false);
        dialogue->setPostAction([this] { ended++; });
        graphics->tutorialMode = true;
    }

    bool shows(const std::string& text) const {
        for (const platform::Node* node : director.runningLayer()->drawnNodes()) {
            const auto* label = dynamic_cast<const platform::Label*>(node);
            // Only the complete text matches, so a line that is half typed counts as not shown.
            if (label && label->text() == text) return true;
        }
        return false;
    }
    bool until(const std::function<bool()>& condition) {
        for (int frame = 0; frame < 200; ++frame) {
            // Asked before each frame, so a condition that already holds costs no time.
            if (condition()) return true;
            frames(1);
        }
        return false;
    }
    void tap() {
        press(640, 360);
        // The touch lasts one frame, and two more let the dialogue answer it.
        frames(1);
        release(640, 360);
        frames(2);
    }

    DialogueManager* dialogue = nullptr;
    int ended = 0;
};

TEST_F(DialogueTest, ALineIsTypedByWholeLetters) {
    // In UTF-8 these letters take 3, 1, 4 and 2 bytes. One more appears with each frame, and a cut
    // inside a letter would match none of the texts.
    start({{"가a😀é", 1}});
    ASSERT_TRUE(until([&] { return shows("가"); }));
    for (const char* const typed : {"가a", "가a😀", "가a😀é"}) {
        frames(1);
        EXPECT_TRUE(shows(typed)) << typed;
    }
}

TEST_F(DialogueTest, TwoSpeakersTakeTurns) {
    const std::string longLine =
        "잠깐, 지휘관님! 거긴 아직 위험해요.\n조금만 더 기다려 주세요. 곧 길이 열릴 거예요!";
    start({{longLine, 1}, {"벌써 늦었네.", 0, 1}, {"어서 가세!", 0, 1}});
    frames(55);
    EXPECT_FALSE(shows(longLine));
    // While a line is being typed, a tap completes it; only the next one goes on.
    tap();
    EXPECT_TRUE(shows(longLine));
    tap();
    ASSERT_TRUE(until([&] { return shows("벌써 늦었네."); }));
    // Long enough for the short line to be complete, so that the tap moves on.
    frames(40);
    tap();
    frames(10);
    EXPECT_TRUE(shows("어서 가세!"));  // in the open box

    // The last tap closes it. What comes after may be the next dialogue.
    dialogue->setPostAction([this] { start({{"다음", 1}}); });
    tap();
    ASSERT_TRUE(until([&] { return shows("다음"); }));
    EXPECT_EQ(ended, 0);
    frames(40);
    tap();
    EXPECT_TRUE(until([&] { return ended == 1; }));
    EXPECT_FALSE(dialogue->isDialogueRunning());
    EXPECT_FALSE(graphics->tutorialMode);
}

TEST_F(DialogueTest, WithoutLinesItEndsAtOnce) {
    // No file was written for 901. The post action must run all the same, or the lobby would stay
    // locked.
    dialogue->init(901, false);
    dialogue->setPostAction([this] { ended++; });
    graphics->tutorialMode = true;
    frames(2);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(graphics->tutorialMode);
}

TEST_F(DialogueTest, GoesOnWhenThePopupOverItIsClosed) {
    start({{"기다려!", 0}});
    ASSERT_TRUE(until([&] { return shows("기다려!"); }));
    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, "Popup");
    frames(30);
    // The popup takes the place of the box, which returns with its text and its lock once the
    // popup is closed.
    EXPECT_FALSE(shows("기다려!"));
    popup->doButton0();
    ASSERT_TRUE(until([&] { return shows("기다려!"); }));
    EXPECT_TRUE(graphics->tutorialMode) << "the screen beneath is locked again";
    frames(40);
    tap();
    EXPECT_TRUE(until([&] { return ended == 1; }));
}

// From some row on the first battle leaves all buttons to the player.
TEST_F(DialogueTest, APopupLocksNoButtonsThatATutorialHasFreed) {
    dialogue->init(901, true);
    // This is the state after a tutorial has freed the buttons; closing the popup has to keep it
    // and not lock them again.
    graphics->tutorialMode = false;
    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, "Popup");
    frames(30);
    popup->doButton0();
    ASSERT_TRUE(until([&] { return !popup->isVisible(); }));
    EXPECT_TRUE(dialogue->isTutorialRunning());
    EXPECT_FALSE(graphics->tutorialMode);
}
