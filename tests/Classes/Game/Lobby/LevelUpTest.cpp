/*
 * Follows the screens shown after an account gains a level: the level-up itself, then one page for
 * each newly opened content, and then the screen from before. The pages work through
 * account->openContents, which the tests fill by hand or empty midway. The last test steps the
 * experience gauge without any screen.
 */
#include "Classes/Game/Data/DesignTables.h"
#include "tests/fixtures/LobbyTest.h"

namespace {

class LevelUp : public LobbyTest {
protected:
    // A tutorial that is due would lead home.
    void SetUp() override {
        LobbyTest::SetUp();
        for (int tutorial = 0; tutorial < 32; ++tutorial) account->setTutorialFinish(tutorial, true);
    }
    // The wait comes before the tap so that the page is ready to take it, and the frame after lets
    // the tap work.
    void waitAndTap(const char* picture = nullptr) {
        frames(120);
        if (picture) savePicture(picture);
        tap(640, 360);
        frames(1);
    }
};

TEST_F(LevelUp, EachContentHasItsPageAndThenTheScreenIsBack) {
    account->openContents = {6004, 170201, 2};
    account->gradeUp = true;
    ASSERT_TRUE(lobby->showAccountProgress());
    EXPECT_EQ(lobby->state, LOBBY_LEVEL_UP);
    waitAndTap();
    for (const char* picture : {"opened_building", "opened_chapter", "opened_hero"}) {
        EXPECT_EQ(lobby->state, LOBBY_CONTENTS_OPENED);
        waitAndTap(picture);
    }
    EXPECT_EQ(lobby->state, Screen::lobbyState);
    EXPECT_FALSE(graphics->findAnimation("msg_levelup"));
    EXPECT_FALSE(lobby->showAccountProgress());
}

TEST_F(LevelUp, APageNeverShowsTheNameBeforeIt) {
    // The middle code yields no name. Its page must show an empty text, not the name left in the
    // shared animation by the page before.
    account->openContents = {CONTENT_INFINITY, 199999, 4001};
    lobby->doShowAccountOpenContents();
    for (const std::string& name : {graphics->getStrData(782), std::string(), DesignTables::getName(4001)}) {
        frames(3);
        EXPECT_EQ(graphics->findAnimation("msg_levelup")->objectAt(6, 0, 1)->formatText, name);
        waitAndTap();
    }
}

TEST_F(LevelUp, ThePagesEndWhenAReplyHasEmptiedTheirList) {
    account->openContents = {6004, 6005};
    int closed = 0;
    lobby->doShowAccountOpenContents();
    lobby->openContentsCloseAction = [&] {
        ++closed;
        lobby->closeOverlay();
    };
    // The list is emptied while its first page is open. The close action must run once, not on
    // each of the ten frames.
    account->resetOpenContentsIdx();
    frames(10);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(lobby->state, Screen::lobbyState);
}

TEST_F(LevelUp, TheGaugeTakesASecondForEachLevel) {
    account->set(ACCOUNT_LEVEL, 3);
    account->set(ACCOUNT_EXP, 100);
    account->levelBefore = 1;
    account->expBefore = 30;
    // The speed is exactly what level 1 still lacks, so four frames of 0.25 seconds end at level 2
    // with 0. The fourth round finds the gauge at its goal and must not move it.
    account->expPerSecond = account->getExp(1) - 30;

    graphics->frameTime = 0.25f;
    for (const auto& [level, exp] : {std::pair{2, 0}, {3, 0}, {3, 100}, {3, 100}}) {
        for (int frame = 0; frame < 4; ++frame) lobby->procResultAccountInfo();
        EXPECT_EQ(account->levelBefore, level);
        EXPECT_EQ(account->expBefore, exp);
    }

    account->levelBefore = 999;  // which the table lacks
    EXPECT_EQ(lobby->procAccountGauge(), 1);
}

}  // namespace
