/*
 * Runs the same battle tests for each row of a table of modes, where a row gives the request that
 * enters the lobby, its screen, the requests that start and end a battle, and the account's
 * counter of tries. The fixture logs in, enters that lobby and remembers the tries left. A test
 * then starts a battle through the lobby's keys, forces its outcome or has the server disturb one
 * of the two requests, and compares the counter with the remembered one. An outcome may be forced
 * only after start(), which waits until the fight is on.
 */
#include <string>

#include "tests/fixtures/ModeTest.h"

namespace {

struct Mode {
    const char* name;
    void (NetworkManagerBase::*enter)();
    eLobbyState screen;
    Request::Id start;
    Request::Id end;
    eAccountStat tries;
    const char* search = nullptr;  // a key that leads to the one for the start
};

// A row for each mode whose lobby has a key that starts its battle.
const Mode modes[] = {
    {"WorldBoss", &NetworkManagerBase::SendEnterShareBossRequest, LOBBY_WORLD_BOSS,
     Request::ShareBossBattleStart, Request::ShareBossBattleEnd, ACCOUNT_WORLD_BOSS_LEFT},
    {"BossDungeon", &NetworkManagerBase::SendEnterBossDungeonRequest, LOBBY_BOSS_DUNGEON,
     Request::BossDungeonBattleStart, Request::BossDungeonBattleEnd, ACCOUNT_BOSS_DUNGEON_LEFT},
    {"CampBattle", &NetworkManagerBase::SendEnterCampBattleRequest, LOBBY_CAMP_BATTLE,
     Request::CampBattleStart, Request::CampBattleEnd, ACCOUNT_CAMP_TICKETS, "상대 찾기"},
    {"Warigari", &NetworkManagerBase::SendEnterWariGariRequest, LOBBY_WARIGARI, Request::WariGariBattleStart,
     Request::WariGariBattleEnd, ACCOUNT_WARIGARI_LEFT},
};

class ModeBattles : public ModeTest, public testing::WithParamInterface<Mode> {
protected:
    void SetUp() override {
        logIn();
        enter(mode.enter, mode.screen);
        tries = account->get(mode.tries);
    }

    void pressStart() {
        // The start key may be on show already, and then there is nothing to search. Otherwise the
        // screen has to be back in sub-state 0 before the search key is tapped.
        if (mode.search && !label("전투 시작")) {
            ASSERT_TRUE(playUntil([this] { return lobby->currentScreen->subState == 0; }));
            play(1);
            tapText(mode.search);
        }
        ASSERT_TRUE(settles());
        if (mode.search) {
            play(framesPerSecond);
            tapText("자동 편성");  // a refused end leaves those who have fought in the deck
        }
        tapText("전투 시작");
    }
    // A failed ASSERT leaves only the function it stands in. Callers therefore wrap this in
    // ASSERT_NO_FATAL_FAILURE, which ends the test for a failure in here or in pressStart().
    void start() {
        pressStart();
        ASSERT_TRUE(fights());
        account->worldBoss.battleDamage = 5000;  // without any, that mode gives nothing
    }
    // The addition has to bring its own space: order("result", id, " 55") sends "result <id> 55".
    void order(const std::string& fault, Request::Id request, const std::string& more = "") {
        server.order(fault + " " + std::to_string(request) + more);
    }
    // The number counts from SetUp, not from an earlier call. The counter is compared twice, as
    // the client has kept it and again after a new login and a new entry into the lobby.
    void expectPaid(int battles) {
        EXPECT_EQ(account->get(mode.tries), tries - battles);
        expectSameAfterNewLogin();
        enter(mode.enter, mode.screen);
        EXPECT_EQ(account->get(mode.tries), tries - battles) << "as the server has it";
    }

    // googletest sets the parameter before it builds the fixture, so it can be bound here and is
    // ready for SetUp.
    const Mode& mode = GetParam();
    int tries = 0;
};

TEST_P(ModeBattles, AreWonLostAndGivenUp) {
    for (const auto& [end, picture] : {std::pair{BATTLE_WON, "Won"}, {BATTLE_LOST, "Lost"}}) {
        ASSERT_NO_FATAL_FAILURE(start());
        battle->setState(end);
        ASSERT_TRUE(showsResult());
        savePicture(mode.name + std::string(picture));
        ASSERT_EQ(leaveResult(), mode.screen);
    }
    ASSERT_NO_FATAL_FAILURE(start());
    hud->setPause();
    hud->doButtonPause(InGameUI::PAUSE_GIVE_UP);
    EXPECT_EQ(arrival(), mode.screen);
    expectPaid(3);
}

TEST_P(ModeBattles, ARefusalLeavesThePlayerInTheLobby) {
    // Ordered before the key is pressed, since the fault has to be waiting when the request
    // arrives.
    order("result", mode.start, " 55");
    pressStart();
    readError();
    EXPECT_FALSE(canvas->isInBattle());
    EXPECT_EQ(account->get(mode.tries), tries);

    for (const int end : {BATTLE_WON, BATTLE_LOST}) {
        play(2);
        ASSERT_NO_FATAL_FAILURE(start());
        order("result", mode.end, " 55");
        battle->setState(end);
        readError();
        ASSERT_EQ(arrival(), mode.screen);
    }
    expectSameAfterNewLogin();
}

TEST_P(ModeBattles, OutlastALostConnectionAndCountOnce) {
    for (const char* fault : {"close-after", "lose-reply"}) {
        SCOPED_TRACE(fault);
        order(fault, mode.start);
        ASSERT_NO_FATAL_FAILURE(start());

        order(fault, mode.end);
        battle->setState(BATTLE_WON);
        ASSERT_TRUE(showsResult());
        ASSERT_EQ(leaveResult(), mode.screen);
    }
    // Two battles had their start and their end disturbed. If a repeated request counted again,
    // the counter would be below tries - 2.
    expectPaid(2);
}

// The server may want it at any time, even in place of a reply.
TEST_P(ModeBattles, OutlastANewLogin) {
    ASSERT_NO_FATAL_FAILURE(start());
    // Asking for the list also empties it, so that only the requests of the new login are heard
    // below.
    server.order("received");
    server.order("send 0x1008");
    ASSERT_TRUE(hears("23 26"));
    play(framesPerSecond);
    ASSERT_EQ(battle->state, BATTLE_RUNNING);

    // The end stays without a reply, so it is still open when the server asks for a login. After
    // 23 and 26 the client has to send it again by itself, and the battle counts once.
    order("ignore", mode.end);
    battle->setState(BATTLE_WON);
    const std::string end = std::to_string(mode.end);
    ASSERT_TRUE(until([this] { return network->isRequestOut(); }));
    ASSERT_TRUE(hearsInVain(end));
    server.order("send 0x1008");
    ASSERT_TRUE(hears("23 26 " + end));
    ASSERT_TRUE(showsResult());
    ASSERT_EQ(leaveResult(), mode.screen);
    expectPaid(1);
}

// For the names of the tests.
void PrintTo(const Mode& mode, std::ostream* out) { *out << mode.name; }

// The names come from PrintTo, which is found because it stands in Mode's namespace. They become
// part of the test's name, so each has to be unique and made of letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(Each, ModeBattles, testing::ValuesIn(modes), testing::PrintToStringParamName());

}  // namespace
