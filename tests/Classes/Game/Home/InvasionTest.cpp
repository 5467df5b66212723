/*
 * Tests the zombies that now and then invade the home base: when they come, how they fall, and how
 * the server pays jewels for them. enterAt() tests the chance by setting the hour, the invasions
 * left and the random seed, while invade() passes over the chance and starts one at once. When the
 * last zombie is down, the client sends one report, and the home base returns to normal whether
 * that is paid, refused or answered with an offer of the shop.
 */
#include <set>

#include "Classes/Game/Home/LobbyMain.h"
#include "engine/KSRandomUtility.h"
#include "tests/fixtures/ScreenTest.h"

class Invasion : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        logIn();
        home = lobby->screen<LobbyMain>();
        jewels = account->get(ACCOUNT_JEWEL);
    }

    // The one entry in a hundred, or another.
    void enterAt(int hour, int left, bool unlucky = true) {
        // Goes forward hour by hour until the game's clock shows the wanted one, so from 23 to 1
        // it takes two steps into the next day. The comma lets FTSeperateHour fill now before each
        // comparison.
        for (int now = -1; app::FTSeperateHour(app::FTGetNow(), now), now != hour;)
            platform::Clock::advance(3'600'000'000);
        account->set(ACCOUNT_INVASIONS_LEFT, left);

        // Looks for a seed whose first draw from a hundred is 0, or is not. The trial uses up that
        // draw, so the seed is set again for init() to begin with the same one.
        uint32_t seed = 0;
        do {
            KSRandomUtility::changeRandomSeed(++seed);
        } while ((randomBelow(100) == 0) != unlucky);
        KSRandomUtility::changeRandomSeed(seed);
        home->init();
    }
    void invade() {
        home->invasionDue = true;
        home->endEventPopups(false);
        frames(1);
    }
    // Hits the zombie it is given rather than the one at a place, so overlapping lanes don't
    // matter.
    void strike(ZombieInvasion& zombie, int times) {
        for (int i = 0; i < times; ++i) home->doButtonEventZombieTouch(zombie, graphics->screenCentre);
    }
    void fellAll() {
        for (ZombieInvasion& zombie : home->zombies) strike(zombie, 6);
    }
    bool ends() {
        return until([this] { return home->subState == MAIN_FADE_IN; });
    }

    LobbyMain* home = nullptr;
    int jewels = 0;
};

TEST_F(Invasion, ComesByChanceAndSpreadOverTheDay) {
    // The invasions are spread out by the hour. With 8 of ten left, two have come: that is enough
    // at hour 4, while hour 5 allows a third. At hour 0 none is due yet, and at 23 none is left.
    const struct {
        int hour;
        int left;  // of ten
        bool unlucky;
        bool comes;
    } cases[] = {{0, 10, true, false}, {1, 10, true, true}, {1, 10, false, false},
                 {4, 8, true, false},  {5, 8, true, true},  {23, 0, true, false}};
    for (const auto& c : cases) {
        enterAt(c.hour, c.left, c.unlucky);
        EXPECT_EQ(home->subState, c.comes ? MAIN_INVASION : MAIN_NORMAL) << c.hour << " " << c.left;
    }

    account->campBattle.newRecord = true;
    enterAt(23, 10);
    EXPECT_FALSE(home->invasionDue) << "the report of an attack comes in its place";
    EXPECT_EQ(home->subState, MAIN_NORMAL);
}

TEST_F(Invasion, ThreeToSevenZombiesHaveALaneEach) {
    KSRandomUtility::changeRandomSeed(1);
    std::set<size_t> counts;
    for (int round = 0; round < 30; ++round) {
        invade();
        std::set<int> lanes;
        for (const ZombieInvasion& zombie : home->zombies) lanes.insert(zombie.lane);
        // A set drops duplicates, so the sizes agree only if no two zombies share a lane. Thirty
        // rounds from a fixed seed must show each number from 3 to 7.
        EXPECT_EQ(lanes.size(), home->zombies.size());
        counts.insert(lanes.size());
    }
    EXPECT_EQ(counts, (std::set<size_t>{3, 4, 5, 6, 7}));
}

TEST_F(Invasion, EachFallsAtTheSixthTapAndTheServerPaysOnce) {
    play(3);  // the camera comes to rest
    KSRandomUtility::changeRandomSeed(2);
    invade();
    play(0.8f);
    savePicture("invasion_rising");
    play(2);
    savePicture("invasion");
    EXPECT_FALSE(label("캠페인"));

    ZombieInvasion& first = home->zombies.front();
    // The place depends on the current scale, so it is asked for at the 0.7 of the map and with
    // the map's origin, 100 below the centre. The scale is put back before anything is drawn.
    graphics->setAniSize(0.7f);
    const Vec2 feet = first.place(graphics->findAnimation("loby_z"), graphics->screenCentre + Vec2{0, 100});
    graphics->setAniSize(1);
    for (int taps = 0; taps < 6; ++taps) {
        EXPECT_FALSE(first.isKilled());
        // Taps the body, 60 above the feet. The check before each tap shows that five aren't
        // enough.
        tap(feet - Vec2{0, 60});
    }
    EXPECT_TRUE(first.isKilled());
    // Together with fellAll() this zombie is struck seven times, and the first one far more. The
    // extra strikes must neither wake it nor pay again.
    strike(home->zombies.back(), 1);
    play(0.2f);
    savePicture("invasion_fall");
    play(2);
    EXPECT_TRUE(first.isDead());
    EXPECT_EQ(server.order("received"), "");

    fellAll();
    ASSERT_TRUE(ends());
    play(0.5f);
    savePicture("invasion_won");
    EXPECT_TRUE(label("20"));
    EXPECT_EQ(server.order("received"), "158");
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels + 20);
    EXPECT_FALSE(graphics->findAnimation("loby_z"));
    play(1);
    EXPECT_EQ(home->subState, MAIN_NORMAL);
    EXPECT_TRUE(label("캠페인"));
    expectSameAfterNewLogin();
}

TEST_F(Invasion, TheReportWaitsItsTurnAndARefusedOneShowsNoJewels) {
    server.order("result 158 120");
    invade();
    fellAll();
    // The zombies are down, but the report can't go out while another request is under way. The
    // invasion must stay open until then instead of ending unpaid.
    network->busy = true;
    play(3);
    EXPECT_EQ(home->popupIndex, LobbyMain::INVASION_RUNNING);
    network->busy = false;

    ASSERT_TRUE(until([this] { return popup->isVisible(); }));
    play(0.5f);
    savePicture("invasion_refused");
    answerPopup(true);
    ASSERT_TRUE(until([this] { return home->subState == MAIN_NORMAL; }));
    // The amount feeds the picture of the reward, so after a refusal it must be 0.
    EXPECT_EQ(home->harvest.amount, 0);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels);
}

TEST_F(Invasion, EndsAlsoWhenTheShopIsOfferedInPlaceOfAMessage) {
    // This refusal offers the shop. Declining stays at home, accepting leaves it in the middle of
    // the invasion, and both ways must end in a normal home base with no jewels shown.
    for (const bool goesToShop : {false, true}) {
        server.order("result 158 94");
        invade();
        fellAll();
        ASSERT_TRUE(until([this] { return popup->isVisible(); }));
        answerPopup(goesToShop);
        if (goesToShop) {
            ASSERT_TRUE(until([this] { return lobby->state != LOBBY_HOME; }));
            ASSERT_TRUE(settles());
            play(0.5f);
            savePicture("invasion_shop");
            pressKey(platform::Key::Back);
        }
        ASSERT_TRUE(until([this] { return lobby->state == LOBBY_HOME && home->subState == MAIN_NORMAL; }));
        EXPECT_EQ(home->harvest.amount, 0);
    }
}
