/*
 * Climbs the floors of the infinity battle and checks what a run leaves behind: the floor, the
 * share of life its monsters have left, and how often the leader was used. Request 155 starts a
 * floor or leads up to the next, and 156 reports how it ended. Battles are decided by setting
 * wounds and the state directly. Results are compared again after a new login, so that the
 * client's numbers must also be the server's.
 */
#include <string>

#include "Classes/Game/Battle/Units/UnitId.h"
#include "Classes/Game/Modes/Screens/LobbyInfinityBattleManager.h"
#include "tests/fixtures/ModeTest.h"

namespace {

constexpr int firstFloor = 4;  // of the sample account
// Numbers of the messages that popupShows waits for.
constexpr int textUsedUp = 868;
constexpr int textNoLeader = 869;

class InfinityBattle : public ModeTest {
protected:
    void SetUp() override {
        logIn();
        enter(nullptr, LOBBY_INFINITY);
    }

    InfinityBattleInfo& record() const { return account->infinity; }
    LobbyInfinityBattleManager& screen() const { return *lobby->screen<LobbyInfinityBattleManager>(); }
    // Needs a deck with a leader, so it must not be called once he has been removed.
    PlayerInfo& leader() const { return *record().deck.getLeader(); }

    void chooseFreshDeck() {
        tapText("자동 편성");
        ASSERT_TRUE(settles());
        play(2);
    }
    void start() {
        tapText("전투 시작");
        ASSERT_TRUE(fights());
    }
    // Through the rewards, up to the next floor's panel.
    bool showsPanel() {
        constexpr int rewards = 7;
        // Rewards are tapped away whenever they show, until the key for climbing appears. The
        // panel counts only when the requests are answered too.
        const bool shows = until([this] {
            if (hud->subState == rewards) tap({640, 520});
            return label("올라가기") != nullptr;
        });
        return shows && settles();
    }
    // Rounds up, so the share doesn't fall below the one asked for and nobody is left with 0. With
    // 150 at most and 25 percent it gives 38, where cutting would give 37 and so less than 25
    // percent.
    void woundMonsters(int percentLeft) {
        for (Player* const monster : units().enemies())
            monster->set(PLAYER_HP, (monster->get(PLAYER_MAXHP) * percentLeft + 99) / 100);
    }
    void giveUp() {
        hud->setPause();
        hud->doButtonPause(InGameUI::PAUSE_GIVE_UP);
    }
    // The life is a percentage of what the monsters have left; 100 means a floor nobody has
    // wounded yet.
    void expectFloor(int floor, int life) {
        EXPECT_EQ(record().levelIndex, floor);
        EXPECT_EQ(record().hpShare, life);
    }
    void expectAlsoAfterNewLogin(int floor, int life) {
        expectFloor(floor, life);
        expectSameAfterNewLogin();
        expectFloor(floor, life);
    }
};

TEST_F(InfinityBattle, ARunClimbsWithItsWoundsAndIsOneUse) {
    const int gold = account->get(ACCOUNT_GOLD);
    ASSERT_NO_FATAL_FAILURE(start());
    // Both the wound and the later bound come from this: he starts at about a quarter, so even
    // after some healing he must be below a half.
    const int half = units().mainHero->get(PLAYER_MAXHP) / 2;
    units().mainHero->set(PLAYER_HP, half / 2);
    units().getHero(1)->setMotion(MOTION_DIE);
    const int survivors = units().heroCount() - 1;
    // A unit from outside the deck and a copy of the leader join the fight. Neither may be carried
    // up to the next floor as a member.
    PlayerInfo* const stranger = account->units[5].get();
    ASSERT_FALSE(record().deck.isInSlot(stranger));
    ASSERT_TRUE(units().addArmy(*stranger, {}, false));
    Player* const clone = units().addHero(leader(), {}, true);
    ASSERT_TRUE(clone);
    // Long enough to outlive the battle, so that the copy is still there when the survivors are
    // counted.
    clone->lifeTime = 1000;
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(showsPanel());
    savePicture("infinity-panel");
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold + 1800);

    // A reward's popup doesn't start the result anew, and a refusal leaves both keys.
    server.order("received");
    tap({508, 290});
    // The reward's info is a state of the battle itself, so closing it sets BATTLE_WON a second
    // time.
    EXPECT_EQ(battle->state, BATTLE_ITEM_INFO);
    play(framesPerSecond);
    tap({640, 100});
    ASSERT_TRUE(reaches(BATTLE_WON));
    play(2);
    server.order("result 155 55");
    tapText("올라가기");
    readError();
    play(2);
    tapText("올라가기");
    ASSERT_TRUE(fights());
    // Only the refused climb and its repeat were sent. A result that started anew would have
    // reported itself again.
    EXPECT_EQ(server.order("received"), "155 155");
    EXPECT_EQ(units().heroCount(), survivors);
    EXPECT_LT(units().mainHero->get(PLAYER_HP), half) << "whatever the medic has done";

    battle->setState(BATTLE_WON);
    ASSERT_TRUE(showsPanel());
    tapText("나가기");
    EXPECT_EQ(arrival(), LOBBY_INFINITY);
    // Two victories lead from floor 4 to 6. The climb went on with the same members, so it counts
    // as one use.
    expectAlsoAfterNewLogin(firstFloor + 2, 100);
    EXPECT_EQ(leader().infinityUses, 1);
}

TEST_F(InfinityBattle, TheMonstersKeepTheirWoundsForAFreshDeck) {
    ASSERT_NO_FATAL_FAILURE(start());
    // The loss keeps the player on the floor, and its monsters start the next attempt with 60
    // percent.
    woundMonsters(60);
    battle->setState(BATTLE_LOST);
    ASSERT_TRUE(showsResult());
    ASSERT_EQ(leaveResult(), LOBBY_INFINITY);
    expectFloor(firstFloor, 60);

    server.order("received");
    // The deck has had its use, so the start is stopped by a message before a request goes out.
    tapText("전투 시작");
    EXPECT_TRUE(popupShows(textUsedUp));
    answerPopup(true);
    play(2);
    chooseFreshDeck();
    chooseFreshDeck();
    EXPECT_EQ(server.order("received"), "27") << "the same deck isn't sent again";

    ASSERT_NO_FATAL_FAILURE(start());
    woundMonsters(25);
    giveUp();
    EXPECT_EQ(arrival(), LOBBY_INFINITY);
    expectAlsoAfterNewLogin(firstFloor, 25);
    // Two separate starts this time, unlike a climb, and so two uses.
    EXPECT_EQ(leader().infinityUses, 2);
}

TEST_F(InfinityBattle, TheAutomaticDeckLeavesTheWreckerAtHome) {
    PlayerInfo* const wrecker = account->findUnit(UNIT_WRECKER);
    wrecker->set(PLAYER_OWNED, 1);
    // By its strength it would be the first choice, so only a rule about the unit itself can keep
    // it out.
    wrecker->set(PLAYER_ATT, 1'000'000);
    record().deck.addSlotIdx(wrecker, 1);  // from a deck of former days
    chooseFreshDeck();
    EXPECT_FALSE(record().deck.isInSlot(wrecker));
    // The last place is filled, so the wrecker was replaced and not just taken out.
    EXPECT_TRUE(record().deck.getSlot(NormalBattleInfo::members));
}

TEST_F(InfinityBattle, ARefusalLeavesTheFloorAsItWas) {
    server.order("result 155 55");
    tapText("전투 시작");
    readError();
    EXPECT_FALSE(canvas->isInBattle());
    play(2);

    ASSERT_NO_FATAL_FAILURE(start());
    // An accepted 60 comes first, so that the 10 of the refused reports below can be told apart
    // from it.
    woundMonsters(60);
    giveUp();
    ASSERT_EQ(arrival(), LOBBY_INFINITY);
    // BATTLE_PAUSED stands for giving up here. Whichever way the floor ends, a refused report must
    // leave the floor and the 60 percent as they were.
    for (const int end : {BATTLE_WON, BATTLE_LOST, BATTLE_PAUSED}) {
        SCOPED_TRACE(end);
        chooseFreshDeck();
        ASSERT_NO_FATAL_FAILURE(start());
        woundMonsters(10);
        server.order(end == BATTLE_WON ? "result 156 93" : "result 156 55");  // 93: too little gold
        end == BATTLE_PAUSED ? giveUp() : battle->setState(end);
        readError();
        ASSERT_EQ(leaveResult(), LOBBY_INFINITY);
        expectFloor(firstFloor, 60);
    }
    expectAlsoAfterNewLogin(firstFloor, 60);
}

TEST_F(InfinityBattle, OutlastsALostConnectionAndCountsOnce) {
    // A repeated start or report must not count twice. The two rounds win one floor each and are
    // two runs, hence two floors and two uses.
    for (const std::string fault : {"close-after", "lose-reply"}) {
        SCOPED_TRACE(fault);
        chooseFreshDeck();
        server.order(fault + " 155");
        ASSERT_NO_FATAL_FAILURE(start());

        server.order(fault + " 156");
        battle->setState(BATTLE_WON);
        ASSERT_TRUE(showsPanel());
        tapText("나가기");
        ASSERT_EQ(arrival(), LOBBY_INFINITY);
    }
    expectAlsoAfterNewLogin(firstFloor + 2, 100);
    EXPECT_EQ(leader().infinityUses, 2);
}

TEST_F(InfinityBattle, TheHighestFloorIsTheLastAndATutorialEndsUnreported) {
    ASSERT_NO_FATAL_FAILURE(start());
    // Leaves the indexes 0 to 4, so the current floor is the last and the victory has no next one
    // to lead to.
    record().levels.resize(firstFloor + 1);
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(showsPanel());
    EXPECT_EQ(record().levelIndex, firstFloor);

    // The key still works there and starts the same floor again.
    tapText("올라가기");
    ASSERT_TRUE(fights());
    server.order("received");
    // In this mode the victory ends the battle by itself, sends no 156 and leads home instead of
    // back to this screen.
    graphics->tutorialMode = true;
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(until([this] { return !canvas->isInBattle(); }));
    graphics->tutorialMode = false;
    EXPECT_EQ(server.order("received"), "");
    EXPECT_EQ(arrival(), LOBBY_HOME);
}

TEST_F(InfinityBattle, NothingStartsWithoutALeaderOrAFloor) {
    // Far beyond the list. The start must do nothing then, not even show a message.
    record().levelIndex = 200;
    screen().init();
    play(2);
    tapText("전투 시작");
    EXPECT_FALSE(popup->isVisible());

    // Now the leader is missing as well, and his absence is reported although the floor is still
    // not there.
    record().deck.removeSlot(&leader());
    tapText("전투 시작");
    EXPECT_TRUE(popupShows(textNoLeader));
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(InfinityBattle, TheWayBackLeadsHomeWhileTheHeroBattlesTutorialWaits) {
    for (const bool isDone : {true, false}) {
        // Both states are entered in this order so that the heroes' screen lies behind this one.
        // Back leads there only when the tutorial is done.
        lobby->setState(LOBBY_HEROES, false);
        lobby->setState(LOBBY_INFINITY, true);
        account->setTutorialFinish(TUTORIAL_HERO_BATTLE, isDone);
        screen().doButtonBack();
        EXPECT_EQ(lobby->state, isDone ? LOBBY_HEROES : LOBBY_HOME);
    }
}

}  // namespace
