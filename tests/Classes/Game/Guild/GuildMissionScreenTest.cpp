/*
 * Plays the guild's mission screen: units are picked for a mission, sent after a question, and
 * rewarded with coins. Picks belong to the screen alone until the server accepts them; only then
 * do they enter the mission's record and count as away. Notices about other members' progress
 * arrive at each of these stages and may finish, renew or remove the missions. The tests work by
 * taps at fixed places and read the power shown as "power/goal".
 */
#include "Classes/Game/Guild/Screens/LobbyGuildMissionManager.h"
#include "tests/fixtures/ScreenTest.h"
#include "tests/fixtures/ServerMessage.h"

// In a guild of level 1, whose first mission takes a power of 600 and the second 10,000.
class GuildMissionScreen : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        logIn();
        network->SendJoinGuildRequest(1);
        ASSERT_TRUE(settles());
        open();
    }
    // Also fetches the units again, as they may have changed with a new login. Their order is that
    // of the account's list, so tapUnit(2) and army[2] mean the same unit.
    void open() {
        lobby->setState(LOBBY_GUILD_MISSION, true);
        screen = lobby->screen<LobbyGuildMissionManager>();
        army.clear();
        for (int i = 0; i < std::ssize(account->displayList); ++i)
            army.push_back(account->getPlayerInList(i));
        look();
    }
    void look() {
        lobby->questMessages.clear();
        play(0.7f);
    }

    GuildMissionInfo& mission(int index) const { return *account->guild.missions[index]; }
    // Missions lie 161 apart and units 126 apart, counted from 0: mission 1 is tapped at a height
    // of 361 and its start key at 431.
    void tapMission(int index) { tap({240, 200.0f + 161 * index}); }
    void tapStart(int index) { tap({507, 270.0f + 161 * index}); }
    void tapUnit(int cell) { tap({678.0f + 126 * cell, 237}); }
    bool shows(int power, int goal) {
        look();
        const std::string text = std::to_string(power) + "/" + std::to_string(goal);
        const platform::Label* const found = label(text);
        // The whole text is compared, since "600/600" also ends in "0/600" and a partial match
        // would not tell them apart.
        return found && found->text() == text;
    }
    void start(int index) {
        tapStart(index);
        answerPopup(true);
        ASSERT_TRUE(settles());
    }
    // The coins are shown before the screen is free again. Its key appears only after a while, so
    // it is awaited before the tap.
    void readRewards() {
        ASSERT_EQ(screen->subState, GuildTaskScreen::REWARDS);
        ASSERT_TRUE(until([this] { return label("확인"); }));
        look();
        tapText("확인");
        ASSERT_TRUE(until([this] { return screen->subState == GuildTaskScreen::IDLE; }));
    }
    // Another member's doing.
    void progress(int number, int power, int level = 1, bool renewed = false) {
        // Written as user 999, so it never counts as the player's own work. The power is added to
        // what the mission has: 5 and then 9995 fill a goal of 10,000.
        ServerMessage message(Message::GuildMissionChangedNotify);
        message.u64(999).u32(number).u32(power).u32(0).u8(level).u32(0).u8(renewed).arrive();
    }

    LobbyGuildMissionManager* screen = nullptr;
    std::vector<PlayerInfo*> army;
};

TEST_F(GuildMissionScreen, PicksFillTheMissionAndStayOutOfItsRecord) {
    // One point is missing, so the first unit fills the mission and the second tap has no effect.
    // The sum shown stops at the goal, whatever the unit's power.
    progress(0, 599);
    tapUnit(0);
    tapUnit(1);  // it is full
    EXPECT_TRUE(shows(600, 600));
    tapMission(0);
    EXPECT_TRUE(shows(600, 600));
    EXPECT_TRUE(mission(0).units.empty());
    tapUnit(0);
    EXPECT_TRUE(shows(599, 600));
    // No unit is picked at this point, so the start key must not ask anything.
    tapStart(0);
    EXPECT_FALSE(popup->isVisible());

    tapUnit(0);
    // Choosing another mission drops the picks of the first, which is back at 599. Progress made
    // by others, as below, leaves the picks alone.
    tapMission(1);
    EXPECT_TRUE(shows(599, 600));
    EXPECT_TRUE(shows(0, 10000));
    tapUnit(0);
    progress(1, 50);
    EXPECT_TRUE(shows(50 + army[0]->getPower(), 10000));

    screen->doButtonBack();
    open();
    tapStart(0);
    EXPECT_FALSE(popup->isVisible());
    EXPECT_EQ(screen->selection, 0);
}

TEST_F(GuildMissionScreen, SentUnitsEarnCoinsAndStayAwayAfterANewLogin) {
    const int power = army[0]->getPower() + army[2]->getPower();
    const int coins = account->get(ACCOUNT_GUILD_COIN);
    tapMission(1);
    tapUnit(2);
    tapUnit(0);
    // The server refuses the first attempt. The units must stay at home and remain picked, so the
    // full power still shows.
    server.order("result 146 52");
    start(1);
    answerPopup(true);
    EXPECT_FALSE(army[0]->onGuildMission);
    EXPECT_TRUE(shows(power, 10000));

    // This time the connection breaks instead of an answer. The client logs in again, and the
    // units must not count as sent.
    server.order("close-after 146");
    start(1);
    answerPopup(true);
    ASSERT_TRUE(settles());  // the account comes anew
    lobby->setState(LOBBY_HOME, false);
    open();
    EXPECT_FALSE(army[0]->onGuildMission);
    tapMission(1);
    tapUnit(2);
    tapUnit(0);
    start(1);
    readRewards();
    // The coins are the share of the goal times 40, rounded down: a power of 600 would earn 600 *
    // 40 / 10000 = 2.
    EXPECT_EQ(account->get(ACCOUNT_GUILD_COIN), coins + power * 40 / 10000);
    // Unit 2 was picked before unit 0. That order has to be kept, and it is checked again after
    // the new login.
    EXPECT_EQ(mission(1).units, (std::vector{army[2], army[0]}));

    expectSameAfterNewLogin();
    open();
    EXPECT_EQ(mission(1).units, (std::vector{army[2], army[0]}));
    EXPECT_EQ(mission(1).findJoinMember(account->userId)->contribution, static_cast<uint32_t>(power));
    tapUnit(0);
    EXPECT_TRUE(shows(0, 600));
}

TEST_F(GuildMissionScreen, WhatOthersFinishOrRenewDropsThePicks) {
    const std::function<void()> changes[] = {
        [&] { progress(1, 9995); },        // finished
        [&] { progress(0, 0, 1, true); },  // the same missions anew
        [&] { progress(0, 0, 2, true); },  // those of the next level
        [&] { account->guild.missions.clear(); },
    };
    for (const auto& change : changes) {
        // Renewing the missions first gives each round the same start, whatever the round before
        // left behind.
        progress(0, 0, 1, true);
        look();
        progress(1, 5);
        tapMission(1);
        tapUnit(0);
        tapStart(1);
        // Comes between the question and its answer. The "yes" then has no picks left to send, so
        // no request may go out.
        change();
        answerPopup(true);
        EXPECT_FALSE(network->isWaiting());
        EXPECT_FALSE(army[0]->onGuildMission);
        // A mission that was merely finished stays selected. Renewed missions start with the first
        // one, and without missions nothing is selected.
        EXPECT_EQ(screen->selection, account->guild.missions.empty() ? -1 : mission(1).completed ? 1 : 0);
    }
    tapUnit(0);
    EXPECT_TRUE(shows(0, 0));
    EXPECT_EQ(server.order("received").find("146"), std::string::npos);
}

TEST_F(GuildMissionScreen, CoinsAreShownThoughTheMissionIsGone) {
    screen->doButtonSelectUnit(army[0]->get(PLAYER_ID));
    tapStart(0);
    answerPopup(true);
    // The request is already on its way when the missions are replaced. The player still gets to
    // see his coins, and his unit is free for the new missions.
    progress(0, 0, 2, true);
    ASSERT_TRUE(settles());
    readRewards();
    EXPECT_FALSE(army[0]->onGuildMission);
}

TEST_F(GuildMissionScreen, DrawsCrowdedAndEmptyMissionsAndGoesHomeWithoutAGuild) {
    // The remainder repeats units once the army runs out, so the crowd does not depend on how many
    // the account has.
    for (int i = 0; i < 11; ++i) mission(0).addUnit(army[i % army.size()]);
    for (int i = 0; i < 20; ++i) mission(1).addUnit(army[i % army.size()]);
    progress(0, 600);
    // A goal of 0 is drawn as "0/0" and must not lead to a division by zero.
    mission(2).set(GUILD_MISSION_GOAL, 0);
    tapMission(2);
    EXPECT_TRUE(shows(0, 0));
    EXPECT_TRUE(shows(2, 3));
    savePicture("guild-missions-crowded");

    // The server sends this message unasked. The screen has to go home by itself and without a
    // popup.
    server.order("send 0x1097");
    EXPECT_TRUE(reaches(LOBBY_HOME));
    EXPECT_FALSE(popup->isVisible());
}
