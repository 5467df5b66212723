/*
 * Plays the camp lobby through its screen against the test server: map, search for an opponent,
 * battle, revenge, history and ranking. The helpers build on one another: visit logs in and
 * enters, search finds an opponent, fight starts the battle and finish ends it and returns to the
 * lobby. The tests then compare tickets, current camp, logs and the credited gauge, which have to
 * agree after victories, defeats and lost replies, and when midnight falls in between. Ten tickets
 * make a day, and the number left tells which camp is next.
 */
#include <string>

#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "tests/fixtures/ModeTest.h"

namespace {

using Camps = LobbyCampBattleManager;

class CampLobby : public ModeTest {
protected:
    void visit(std::initializer_list<const char*> orders = {}) {
        logIn(orders);
        enter(&NetworkManagerBase::SendEnterCampBattleRequest, LOBBY_CAMP_BATTLE);
    }
    Camps& camps() const { return *lobby->screen<Camps>(); }
    CampBattleInfo& record() const { return account->campBattle; }

    // Asks for the lobby's state first, so that the camp screen is only looked at while it is the
    // open one. The extra half second comes after the answer is known and lets the view come to
    // rest before the next tap.
    bool shows(Camps::SubState what) {
        const bool isThere =
            playUntil([=, this] { return lobby->state == LOBBY_CAMP_BATTLE && camps().subState == what; }, 8);
        play(framesPerSecond / 2);
        return isThere;
    }
    void search() {
        tapText("상대 찾기");
        ASSERT_TRUE(settles());
        ASSERT_TRUE(shows(Camps::SHOWS_OPPONENT));
    }
    void finish(int end) {
        ASSERT_TRUE(fights());
        battle->setState(end);
        ASSERT_TRUE(showsResult());
        ASSERT_EQ(leaveResult(), LOBBY_CAMP_BATTLE);
    }
    void fight(int end) {
        // A failed ASSERT leaves only the function it stands in. This macro carries the failure
        // on, so that no battle is started without an opponent.
        ASSERT_NO_FATAL_FAILURE(search());
        tapText("전투 시작");
        finish(end);
    }
    // The phone's clock is moved by a day, but the server's is set to an absolute time. The days
    // are therefore counted, and the second call orders serverStart + 2 * 86,400.
    void passMidnight() {
        constexpr int day = 86'400;
        platform::Clock::advance(int64_t{day} * 1'000'000);
        server.order("time " + std::to_string(serverStart + ++daysPassed * day));
    }
    int daysPassed = 0;
    // The phone has to refuse by itself, without a request under way. The popup is answered here
    // so that the next refusal is not mistaken for this one.
    void expectRefusal(int text) {
        EXPECT_TRUE(popupShows(text)) << text;
        EXPECT_FALSE(network->isWaiting());
        answerPopup(true);
    }
    void goBack() {
        pressKey(platform::Key::Back);
        play(2);
    }
};

// The camp is 10 less the tickets, one less again if a battle was just fought, and held between 0
// and 9. So 1 ticket gives camp 9, or 8 with the flag, while 200 tickets give 0 and -5 give 9.
// With all 10 tickets the flag has no effect, since the battle belonged to the day before. init
// uses the flag up, hence the check that it is cleared.
TEST_F(CampLobby, TheTicketsTellTheCampAndTheOneThatWasJustFought) {
    visit();
    const struct {
        int tickets;
        bool advance;
        int camp;
        Camps::SubState subState;
    } cases[] = {
        {10, false, 0, Camps::SHOWS_MAP}, {10, true, 0, Camps::SHOWS_MAP},  // midnight during the battle
        {9, true, 0, Camps::ADVANCES},    {1, false, 9, Camps::SHOWS_MAP}, {1, true, 8, Camps::ADVANCES},
        {0, false, 9, Camps::SHOWS_MAP},  {0, true, 9, Camps::ADVANCES},   {200, false, 0, Camps::SHOWS_MAP},
        {-5, true, 9, Camps::ADVANCES},
    };
    for (const auto& c : cases) {
        account->set(ACCOUNT_CAMP_TICKETS, c.tickets);
        record().advance = c.advance;
        camps().init();
        EXPECT_EQ(camps().currentCamp, c.camp) << c.tickets << " " << c.advance;
        EXPECT_EQ(camps().subState, c.subState) << c.tickets << " " << c.advance;
        EXPECT_FALSE(record().advance);
    }
}

TEST_F(CampLobby, FingersPanAndPinchTheMapWithinItsEdges) {
    visit({"camps 5"});
    // Waits until the opening movement is over; otherwise the camera's own motion would be added
    // to the drag measured below.
    play(4 * framesPerSecond);
    const MapCamera& camera = camps().camera;
    const Vec2 before = camera.target;
    press(300, 300);
    move(330, 280);
    // The map's target moves twice as far as the finger: 30 to the right gives 60, 20 up gives
    // -40.
    EXPECT_NEAR(camera.target.x - before.x, 60, 0.1f);
    EXPECT_NEAR(camera.target.y - before.y, -40, 0.1f);

    press(530, 280, 1);
    // The first finger rests at x 330. A distance of 220 gives a zoom of 1.2, while 570 and 10 run
    // into the limits of 1.5 and 0.7.
    for (const auto& [x, zoom] : {std::pair{550.0f, 1.2f}, {900, 1.5f}, {340, 0.7f}}) {
        move(x, 280, 1);
        move(x, 280, 1);  // the zoom is one move behind
        EXPECT_NEAR(camera.targetZoom, zoom, 0.001f) << x;
    }
    release(340, 280, 1);
    // A drag far to the lower right. However far it goes, the left and top edges of the land must
    // not come into view, so both stay at or below 0 but for rounding.
    move(1270, 700);
    release(1270, 700);
    play(2 * framesPerSecond);
    const Rect land = graphics->placedArea(camps().mainAni, 38, 0, {});
    EXPECT_LE(camera.origin.x + land.x * camera.zoom, 0.01f);
    EXPECT_LE(camera.origin.y + land.y * camera.zoom, 0.01f);

    camps().doButtonHistory();
    const Vec2 covered = camera.target;
    press(600, 400);
    move(500, 300);
    EXPECT_EQ(camera.target.x, covered.x) << "beneath a popup";
}

// The first finger rests on a camp and never moves; what the second one does decides whether
// lifting the first counts as a tap. A way of 60 makes it a pinch, although the finger returns to
// where it began, while 4 is a mere tremble and the camp opens.
TEST_F(CampLobby, AFingerOfAPinchTapsNothing) {
    visit();
    const Vec2 camp = graphics->screenCentre;  // with the key that shows the opponent
    const struct {
        float way;  // of the other finger
        Camps::SubState opens;
    } cases[] = {{60, Camps::SHOWS_MAP}, {4, Camps::SHOWS_OPPONENT}};
    for (const auto& c : cases) {
        camps().init();
        play(4 * framesPerSecond);
        press(camp.x, camp.y);
        press(900, 200, 1);
        play(1);
        move(900 + c.way, 200, 1);
        move(900, 200, 1);
        play(1);
        release(900, 200, 1);
        play(1);
        release(camp.x, camp.y);
        play(1);
        ASSERT_TRUE(settles());
        EXPECT_EQ(camps().subState, c.opens) << c.way;
    }
}

TEST_F(CampLobby, AVictoryIsLoggedAndLeadsToTheNextCamp) {
    visit();
    // Leader and member are noted before the battle, since the checks afterwards are about those
    // two, whoever is in the deck by then.
    const PlayerInfo* const leader = record().deck.getLeader();
    PlayerInfo* const unit = record().deck.getSlot(1);
    const int bonus = camps().bonusItems.camp;
    const int owned = account->getItemAmount(bonus);
    ASSERT_NO_FATAL_FAILURE(fight(BATTLE_WON));
    EXPECT_EQ(account->getItemAmount(bonus), owned + 1) << "of the server's day, not the phone's";
    // Right after the battle the lobby still stands at the camp just fought and only then moves on
    // to the next.
    EXPECT_EQ(camps().subState, Camps::ADVANCES);
    EXPECT_EQ(camps().currentCamp, 0);
    ASSERT_TRUE(shows(Camps::SHOWS_MAP));
    EXPECT_EQ(camps().currentCamp, 1);
    EXPECT_EQ(leader->campUses, 1);
    EXPECT_FALSE(unit->checkUseCampBattle());

    expectSameAfterNewLogin();
    enter(&NetworkManagerBase::SendEnterCampBattleRequest, LOBBY_CAMP_BATTLE);
    EXPECT_TRUE(record().logs[0].won);
    camps().doButtonSelectStageResult(0);
    play(2);
    for (const char* text : {"떠돌이", "1,500"}) EXPECT_TRUE(label(text)) << text;
}

// Nine camps are done, so one ticket is left. After it the lobby has no eleventh camp to move to:
// it stays at index 9 and refuses another search.
TEST_F(CampLobby, TheTenthBattlePlaysTheTenthCampAndIsTheLast) {
    visit({"camps 9"});
    ASSERT_NO_FATAL_FAILURE(fight(BATTLE_LOST));
    EXPECT_EQ(camps().currentCamp, 9);
    EXPECT_EQ(record().logs[9].state, CampBattleInfo::LOG_FOUGHT);
    ASSERT_TRUE(shows(Camps::SHOWS_MAP));
    EXPECT_EQ(camps().currentCamp, 9);
    tapText("상대 찾기");
    expectRefusal(722);
}

TEST_F(CampLobby, MidnightOverTheOpponentLeadsToTheFirstCamp) {
    visit({"camps 4"});
    record().logs[3].state = CampBattleInfo::LOG_WON;
    record().credited = 4;
    ASSERT_NO_FATAL_FAILURE(search());
    // Empties the deck as if its members had been used up, so that finding the last slot filled
    // after midnight shows that they were put back.
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot)
        record().deck.removeSlot(record().deck.getSlot(slot));  // who has fought
    passMidnight();
    play(2);
    EXPECT_TRUE(record().deck.getSlot(NormalBattleInfo::members)) << "all have rested";
    EXPECT_EQ(account->get(ACCOUNT_CAMP_TICKETS), 10);
    EXPECT_EQ(record().credited, 0);
    EXPECT_EQ(record().logs[3].state, CampBattleInfo::LOG_UNUSED);

    // The opponent found yesterday may still be fought, but as the first battle of the new day: it
    // fills log 0 and takes one of the ten new tickets.
    tapText("전투 시작");
    finish(BATTLE_LOST);
    EXPECT_EQ(record().logs[0].state, CampBattleInfo::LOG_FOUGHT);
    EXPECT_EQ(account->get(ACCOUNT_CAMP_TICKETS), 9);
}

// Unlike a battle begun after midnight, one begun before it uses no ticket of the new day and
// leaves no log there. Only a victory is credited, which makes the gauge 1.
TEST_F(CampLobby, ABattleAcrossMidnightLeadsToTheFirstCamp) {
    visit({"camps 4"});
    const struct {
        int end;
        bool ticketsHaveCome;  // with something else that looks at the account
        int gauge;             // a victory counts for the new day
    } cases[] = {{BATTLE_LOST, false, 0}, {BATTLE_LOST, true, 0}, {BATTLE_WON, false, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.end << ' ' << c.ticketsHaveCome);
        record().credited = 4;
        ASSERT_NO_FATAL_FAILURE(search());
        tapText("전투 시작");
        ASSERT_TRUE(fights());
        passMidnight();
        // Refills the tickets while the battle is still on, so that its end meets an account
        // already in the new day. The outcome has to be the same as when the end itself brings the
        // change.
        if (c.ticketsHaveCome) account->checkUpgrade();
        finish(c.end);
        ASSERT_TRUE(shows(Camps::SHOWS_MAP));
        EXPECT_EQ(account->get(ACCOUNT_CAMP_TICKETS), 10);
        EXPECT_EQ(camps().currentCamp, 0);
        EXPECT_EQ(record().credited, c.gauge);
        for (const auto& log : record().logs) EXPECT_EQ(log.state, CampBattleInfo::LOG_UNUSED);
    }
}

TEST_F(CampLobby, TheDeckLeadsBackToThePopupOnlyWhenItCameFromThere) {
    visit();
    // The way back is the same for every deck key; only the view expected at its end differs.
    const auto returnsTo = [this](Camps::SubState subState) {
        ASSERT_TRUE(ScreenTest::reaches(LOBBY_UNIT_SELECT));
        play(framesPerSecond);
        goBack();
        EXPECT_TRUE(shows(subState));
    };
    ASSERT_NO_FATAL_FAILURE(search());
    tap({172, 620});  // the deck's key
    returnsTo(Camps::SHOWS_OPPONENT);

    goBack();
    ASSERT_TRUE(shows(Camps::SHOWS_MAP));
    for (const bool defence : {false, true}) {
        tapText(defence ? "방어 부대" : "공격 부대");
        EXPECT_EQ(camps().editsDefenceDeck, defence);
        returnsTo(Camps::SHOWS_MAP);
    }
}

// The obstacles are piled up from the last check to the first: a member used today (718), then no
// leader (180), then no tickets (722). Each new one has to hide those before it, which proves the
// order for start and revenge alike.
TEST_F(CampLobby, StartAndRevengeCheckTicketsLeaderAndMembersInThisOrder) {
    visit();
    const auto expectBoth = [this](int text) {
        camps().doButtonGameStart();
        expectRefusal(text);
        camps().doButtonRevenge(record().history[0], 0);
        expectRefusal(text);
    };
    record().deck.getSlot(2)->campLastUse = app::FTGetNow();
    expectBoth(718);
    record().deck.removeSlot(record().deck.getLeader());
    expectBoth(180);
    account->set(ACCOUNT_CAMP_TICKETS, 0);
    expectBoth(722);

    // Fills the second material up to what its storage holds, which raises a question before the
    // battle. Once that is answered, the missing tickets still have to be noticed.
    account->set(ACCOUNT_MATERIAL2, account->findGoldStorge(600201)->get(PLAYER_PRODUCTION));
    camps().doButtonGameStart();
    ASSERT_TRUE(popupShows(873));
    popup->doButton0();
    EXPECT_TRUE(until([this] { return popupShows(722); })) << "the question comes before the checks";
}

TEST_F(CampLobby, AnotherSearchCostsGold) {
    // Another search costs 500: 1,200 falls to 700 and then to 200, which is too little for a
    // third. When the reply is lost the server has already charged, so the phone must take over
    // the new opponent and the balance without paying twice.
    visit({"item 300001 1200"});
    ASSERT_NO_FATAL_FAILURE(search());
    for (const bool isReplyLost : {false, true}) {
        const std::string former = record().opponent->name;
        if (isReplyLost) server.order("lose-reply 96");
        camps().doButtonReSearch();
        ASSERT_TRUE(settles());
        if (isReplyLost) readError();
        ASSERT_TRUE(settles());
        EXPECT_NE(record().opponent->name, former);
        EXPECT_EQ(account->get(ACCOUNT_GOLD), isReplyLost ? 200 : 700);
        EXPECT_EQ(camps().subState, Camps::SHOWS_OPPONENT);
    }

    camps().doButtonReSearch();
    EXPECT_TRUE(popup->isVisible());
    EXPECT_FALSE(network->isWaiting());
}

TEST_F(CampLobby, RevengeTakesTheCurrentCampAndItsAttackForGood) {
    visit({"camps 2"});
    // Added on the phone alone, at the end of the list where the newest stands. The server does
    // not know it, which is why the history is empty after the new login.
    record().history.emplace_back().name = "막힌 자";
    tapText("방어 기록");
    ASSERT_TRUE(shows(Camps::SHOWS_HISTORY));
    EXPECT_GT(label("막힌 자")->position.y, label("떠돌이")->position.y) << "the newest on top";

    // Makes the first revenge fail. It must remove neither attack from the list and cost no
    // ticket, so that 8 tickets become 7 only through the second try.
    server.order("result 99 55");
    tapText("복수");
    readError();
    EXPECT_EQ(record().history.size(), 2u);
    play(2);
    tapText("복수");
    ASSERT_NO_FATAL_FAILURE(finish(BATTLE_WON));
    EXPECT_EQ(record().logs[2].opponent.name, "떠돌이");
    ASSERT_EQ(record().history.size(), 1u);
    EXPECT_EQ(record().history[0].name, "막힌 자");

    expectSameAfterNewLogin();
    EXPECT_TRUE(record().history.empty());
    EXPECT_EQ(account->get(ACCOUNT_CAMP_TICKETS), 7);
}

TEST_F(CampLobby, TheRankingTakesNegativeValuesAndRankersWithoutADeck) {
    visit();
    camps().doButtonRanking();
    ASSERT_TRUE(settles());
    // Changed after the reply has come but before the list is shown, to bring in a negative value
    // and a ranker without members.
    record().rankers[0].value1 = -1234;
    record().rankers[1].user.members.clear();
    ASSERT_TRUE(shows(Camps::SHOWS_RANKING));
    EXPECT_TRUE(label("-1,234"));
    goBack();
    EXPECT_TRUE(shows(Camps::SHOWS_MAP));
}

}  // namespace
