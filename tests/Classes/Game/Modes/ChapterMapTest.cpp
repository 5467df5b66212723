/*
 * Moves fingers over the chapter map and checks where its nodes end up, which stages can be
 * entered and what the account keeps. Positions are read from the map only after it has been given
 * time to come to rest, because a drag moves it further than the finger. Other tests switch
 * chapters and modes or take a star reward, with refusals ordered from the server or set up in the
 * account's records.
 */
#include "tests/fixtures/CampaignTest.h"

class ChapterMap : public CampaignTest {
protected:
    // These keys are tapped by their place on the screen, so they must follow when the layout
    // changes.
    static constexpr Vec2 eliteSwitch{1192, 676};
    static constexpr Vec2 previousChapter{50, 360};
    static constexpr Vec2 nextChapter{1230, 360};
    static constexpr Vec2 lastStarReward{640, 658};

    void SetUp() override {
        CampaignTest::SetUp();
        logIn();
    }

    // The wait at the end lets the map come to rest. It then has moved four times as far as the
    // finger: 800 to 700 shifts it by 400.
    void drag(float from, float to, int finger = 0) {
        press(from, 150, finger);
        move(to, 150, finger);
        release(to, 150, finger);
        play(2.5f);
    }
};

TEST_F(ChapterMap, AnOpenStageIsWalkedToAndALockedOneIsNot) {
    openMap(2);
    tap(map->nodePos(4));
    EXPECT_EQ(map->subState, STAGES_IDLE);

    // The first walk is still under way after 0.85 s and the second, to the stage already reached,
    // after 0.35 s. Both are over one second later.
    for (const float seconds : {1.0f, 0.5f}) {  // then it is the current one
        tap(map->nodePos(3));
        play(seconds - 0.15f);
        EXPECT_EQ(lobby->state, LOBBY_STAGE_SELECT);
        play(1);
        ASSERT_EQ(lobby->state, LOBBY_MODE_SELECT);
        // Nodes count from 0 and stages from 1, so node 3 is stage 4.
        EXPECT_EQ(currentStage(), 4);

        pressKey(platform::Key::Back);
        play(1);
        ASSERT_EQ(lobby->state, LOBBY_STAGE_SELECT);
        EXPECT_NEAR(map->nodePos(3).x, 640, 1) << "the map stays where the walk has left it";
    }
    pressKey(platform::Key::Back);
    EXPECT_TRUE(until([this] { return lobby->state == LOBBY_HOME; }));
}

TEST_F(ChapterMap, PansToItsEndsInBothModes) {
    for (const bool elite : {false, true}) {
        SCOPED_TRACE(elite);
        if (elite) tap(eliteSwitch);
        ASSERT_EQ(account->eliteMode, elite);
        // A pull far beyond the end puts the map at its start, which gives both modes the same
        // place to measure from.
        drag(100, 1200);
        const float start = map->nodePos(0).x;
        drag(800, 700, 1);
        EXPECT_EQ(map->nodePos(0).x, start) << "only the first finger pans";
        drag(800, 700);
        EXPECT_NEAR(map->nodePos(0).x, start - 400, 1);

        // 1100 to the left would be 4400 on the map, so the last node shows whether it stops in
        // time.
        drag(1200, 100);
        EXPECT_GT(map->nodePos(19).x, 900);
        EXPECT_LT(map->nodePos(19).x, 1180);
    }

    // A finger that is lifted under a popup is gone all the same.
    press(800, 150);
    // Opened between press and release, so the popup gets the release. If the map still held the
    // finger, the next drag wouldn't count in full.
    map->doButtonGauge(0);
    release(800, 150);
    map->doButtonHideRewardPopup();
    play(0.2f);
    const float end = map->nodePos(0).x;
    drag(700, 800);
    EXPECT_NEAR(map->nodePos(0).x, end + 400, 1);

    // What is dragged over the map doesn't move it. The finger may go on there afterwards.
    const std::function<void()> covers[] = {[this] { lobby->doShowInven(); },
                                            [] { PopupManager::tell("message"); }};
    for (const auto& cover : covers) {
        const float there = map->nodePos(0).x;
        cover();
        play(0.5f);
        press(700, 150);
        move(800, 150);
        play(0.5f);
        EXPECT_NEAR(map->nodePos(0).x, there, 1);
        pressKey(platform::Key::Back);
        play(0.5f);
        // Only the way since the cover closed counts: from 800 to 790 is 10, so the map moves by
        // 40. Measured from the press at 700 it would go the other way.
        move(790, 150);
        release(790, 150);
        play(2.5f);
        EXPECT_NEAR(map->nodePos(0).x, there - 40, 1);
    }

    // A finger may also be lifted over the pre-battle screen.
    press(800, 150);
    // The stage is entered with the finger still down, and the finger is lifted on the next
    // screen. Back on the map node 3 stands at 640, and a whole drag must bring it to 240.
    map->doButtonStageSelect(3);
    play(1.2f);
    release(800, 150);
    pressKey(platform::Key::Back);
    play(2.5f);
    drag(800, 700);
    EXPECT_NEAR(map->nodePos(3).x, 640 - 400, 1);
}

TEST_F(ChapterMap, EachChapterKeepsItsMode) {
    tap(eliteSwitch);
    // The first chapter is already shown, so this step back has nowhere to go.
    tap(previousChapter);
    EXPECT_EQ(account->get(ACCOUNT_CHAPTER), 0);
    EXPECT_TRUE(label("60/60") && label("09/60"));

    for (int twice = 0; twice < 2; ++twice) tap(nextChapter);
    EXPECT_EQ(account->get(ACCOUNT_CHAPTER), 1) << "the last one that is released";
    EXPECT_FALSE(account->eliteMode);
    // Chapter 1 refuses the elite mode with a dialogue and stays normal, while chapter 0 is still
    // elite on the return.
    tap(eliteSwitch);
    EXPECT_TRUE(dialogue()->isDialogueRunning());
    EXPECT_EQ(dialogue()->getDialogueId(), 240);
    EXPECT_FALSE(account->eliteMode);
    dialogue()->release();

    tap(previousChapter);
    EXPECT_TRUE(account->eliteMode);
}

// The sample's third chapter has neither stages nor land.
TEST_F(ChapterMap, LaterEliteStagesWaitForTheChapterBefore) {
    account->eliteMode = true;
    openMap(3);
    // The stage itself is open now, so the refusal that follows can only come from the chapter
    // before it.
    account->getNowSubChapter()->set(STAGE_STATE, STAGE_OPEN);
    map->doButtonStageSelect(0);
    EXPECT_EQ(dialogue()->getDialogueId(), 241);
    EXPECT_EQ(map->subState, STAGES_IDLE);

    dialogue()->release();
    // Chapters count from 0 here: index 1 is the one before the third. Its stage 9 alone lifts the
    // refusal.
    account->eliteChapters[1].getSubChapter(9)->set(STAGE_STATE, STAGE_CLEARED);
    map->doButtonStageSelect(0);
    EXPECT_EQ(map->subState, STAGES_WALKING);
}

TEST_F(ChapterMap, AStarRewardIsTakenOnce) {
    const int jewels = account->get(ACCOUNT_JEWEL);
    tap(lastStarReward);
    // The first request is refused. The reward must stay open and untaken, so that the same button
    // works again.
    server.order("result 79 89");
    tapText("받기");
    ASSERT_TRUE(opensPopup());
    answerPopup(true);
    EXPECT_EQ(map->subState, STAGES_STAR_REWARD);
    EXPECT_FALSE(account->IsRecvChapterStarReward(0, 2));

    frames(1);
    tapText("받기");
    ASSERT_TRUE(until([this] { return map->subState == STAGES_REWARDS; }));
    play(2);
    tapText("확인");
    ASSERT_TRUE(until([this] { return map->subState == STAGES_IDLE; }));
    // Two taps, but only one accepted request, so the 50 are paid once.
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels + 50);

    frames(1);
    tap(lastStarReward);
    EXPECT_TRUE(label("x 60"));
    EXPECT_FALSE(label("받기"));
    // Back closes only the reward's popup; the map below must not take the same key and leave.
    pressKey(platform::Key::Back);
    frames(3);
    EXPECT_EQ(map->subState, STAGES_IDLE);
    EXPECT_EQ(lobby->state, LOBBY_STAGE_SELECT);
}
