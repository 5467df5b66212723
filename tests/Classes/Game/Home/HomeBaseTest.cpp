/*
 * Tests the map of the home base: which building a touch selects, how far the camera goes, where
 * the guide leads, and what comes up on entering, from notices to the report of an attack. SetUp()
 * enters the game but doesn't make the home screen, so that each test can prepare the account
 * first and then call enter(). Calling enter() again stands for coming back to the same screen.
 * Time passes through play(), which moves the clock and the drawing together, and results are read
 * from the selection, the sub-state and the server's list of requests.
 */
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "platform/widgets/WebView.h"
#include "tests/fixtures/ServerTest.h"

// The home base of the server's new account.
class HomeBase : public ServerTest {
protected:
    static constexpr int headquarters = 6001;
    static constexpr int weaponFactory = 20005;
    static constexpr int ironworks = 600103;

    void SetUp() override {
        ServerTest::SetUp();
        startTitle();
        ASSERT_TRUE(entersGame());
        // Drops the requests of the login, so that later checks list just those of the home base.
        server.order("received");
        // A new record would bring up the report of an attack on entering; the one test that wants
        // it sets this again.
        account->campBattle.newRecord = false;
        for (const char* set : {"lobby", "common_mainmenu"})
            graphics->loadAniData(set, graphics->aniScale, true, false, true);
        lobby->makeScreen<LobbyCampBattleManager>();
    }

    // Comes in, and waits until the whole map shows.
    void enter() {
        // The screen is made once and used again. Passing through LOBBY_LOADING makes a repeated
        // call an arrival from elsewhere, even if the lobby was already at home.
        if (!home) home = &lobby->makeScreen<LobbyMain>();
        lobby->state = LOBBY_LOADING;
        lobby->setState(LOBBY_HOME, false);
        play(2);
        // Its requests lock the buttons for as long as the server takes.
        ASSERT_TRUE(until([this] { return !network->busy; }));
    }

    // In few frames: the map is slow to draw with the sanitizers.
    void play(float seconds) {
        // The clock counts microseconds, so 100'000 matches the step of 0.1 seconds. A part of a
        // step is played whole: 0.25 takes three turns.
        constexpr float step = 0.1f;
        for (; seconds > 0; seconds -= step) {
            platform::Clock::advance(100'000);
            director.turn(step);
        }
    }

    void tap(Vec2 place) {
        platform::Clock::advance(500'000);  // or it might be a double click
        // A frame passes between press and release, so the game sees the two one after the other.
        press(place.x, place.y);
        frames(1);
        release(place.x, place.y);
        frames(1);
    }
    // The middle of a building's art while the camera rests where it starts.
    Vec2 placeOf(int row) const {
        // Reads the building's place from the art, scales it by 0.7 and adds it to an origin 100
        // below the screen centre. A place of (100, -50) in the art lies at the centre plus (70,
        // 65).
        const KSAnimationInfo* const art = graphics->findAnimation("command");
        const Vec2 fromOrigin{graphics->getObjX(art, 32, 0, row), graphics->getObjY(art, 32, 0, row)};
        return graphics->screenCentre + Vec2{0, 100} + fromOrigin * 0.7f;
    }
    void closePopup() {
        home->doHideBuildingPopup();
        frames(2);
    }
    // 0 stands for no selection.
    int selectedCode() const {
        const PlayerInfo* const record = home->selectedRecord();
        return record ? record->get(PLAYER_ID) : 0;
    }

    // Adds a notice of the day.
    void announce(int id, const std::string& page) {
        auto event = std::make_unique<EventInfo>();
        event->id = id;
        event->type = EVENT_NOTICE;
        event->linkPage = page;
        account->events.push_back(std::move(event));
    }

    LobbyMain* home = nullptr;
};

TEST_F(HomeBase, KnowsTheBuildingThatWasTouched) {
    // A building that isn't owned is locked, and touching it must select nothing.
    account->findPlayer(weaponFactory)->set(PLAYER_OWNED, 0);
    enter();
    tap(placeOf(0));
    EXPECT_EQ(selectedCode(), headquarters);
    tap(placeOf(3));  // behind the popup
    EXPECT_EQ(selectedCode(), headquarters);
    closePopup();
    tap(placeOf(2));  // locked
    EXPECT_EQ(selectedCode(), 0);
    tap({675, 40});  // under the top bar, between its buttons
    EXPECT_EQ(selectedCode(), 0);

    tap(placeOf(0));
    account->init();  // a login replaces all records
    // The popup was opened on a record that init() has replaced. The selection must be found anew
    // in the account, and the frame that follows must draw with it.
    EXPECT_EQ(home->selectedRecord(), account->findPlayer(headquarters));
    frames(1);
}

// Tutorials name a button by its number.
TEST_F(HomeBase, HasOneButtonForEachBuilding) {
    constexpr int topBarButtons = 6;
    account->findPlayer(weaponFactory)->set(PLAYER_OWNED, 0);
    enter();
    for (const auto& [row, code] : {std::pair{0, headquarters}, {12, ironworks}, {21, 6003}}) {
        graphics->tutorialMode = true;
        // The buildings come after the top bar's six buttons, so row 12 is button 18. The locked
        // factory in row 2 still takes up a number; otherwise the later rows would move down by
        // one.
        graphics->tutorialButton = topBarButtons + row;
        tap(placeOf(row));
        EXPECT_EQ(selectedCode(), code);
        graphics->tutorialMode = false;
        closePopup();
    }
}

TEST_F(HomeBase, LeadsToWhatCanBeDone) {
    // Enters, follows the guide and returns where it led. After one second the camera must still
    // be on its way, and after two at rest.
    const auto building = [this] {
        enter();
        home->doButtonGuideBuilding();
        play(1);
        EXPECT_EQ(home->subState, MAIN_TO_BUILDING);
        play(1);
        EXPECT_EQ(home->subState, MAIN_NORMAL);
        return selectedCode();
    };
    EXPECT_EQ(building(), ironworks);  // the first of the lowest
    // With the levels equal, no building lags behind the others. The ironworks is then made busy,
    // so the guide has to pass over it too.
    for (const auto* roster : {&account->units, &account->bases, &account->goldStorages}) {
        for (const auto& record : *roster) record->set(PLAYER_LEVEL, 4);
    }
    account->findPlayer(ironworks)->workState = WORK_PRODUCING;
    EXPECT_EQ(building(), 600001);  // the first producer at rest
}

TEST_F(HomeBase, NeverShowsBeyondItsMap) {
    enter();
    // Moves a finger from the screen centre in ten steps with a frame after each; 600 across is 60
    // a frame. The finger stays down, so the caller must release it.
    const auto drag = [this](Vec2 way, int finger) {
        const Vec2 start = graphics->screenCentre;
        press(start.x, start.y, finger);
        for (int step = 1; step <= 10; step++) {
            move(start.x + way.x * step / 10, start.y + way.y * step / 10, finger);
            frames(1);
        }
    };
    // Close to black means that nothing was drawn there, which is how the area beyond the map
    // would look.
    const auto isEmpty = [this](int x, int y) {
        const Color3B color = pixel(x, y);
        return color.r + color.g + color.b < 10;
    };
    for (const float side : {-1.0f, 1.0f}) {
        // Close to the map, into its corner, and away again.
        press(640, 360);
        // One finger rests in the centre while the second moves 200 away from it, which brings the
        // map closer.
        drag({200, 0}, 1);
        release(0, 0, 1);
        release(0, 0);
        play(1);
        for (int i = 0; i < 6; i++) {
            drag({600 * side, 300 * side}, 0);
            release(0, 0);
        }
        // Here the fingers start 640 apart and the second jumps to the centre, which takes the
        // camera back out while it is still in the corner. That is the moment when an edge could
        // show.
        press(640, 360);
        press(0, 360, 1);
        drag({0, 0}, 1);
        for (int frame = 0; frame < 30; frame++) {
            play(0.1f);
            // Dragging to the right and down uncovers the left and upper edges, dragging the other
            // way the right and lower ones, so the pixels are read on that side. Each of the
            // thirty frames is checked, as an edge might show just briefly.
            EXPECT_FALSE(isEmpty(side > 0 ? 0 : 1279, 300)) << side << frame;
            EXPECT_FALSE(isEmpty(900, side > 0 ? 130 : 719)) << side << frame;
        }
        release(0, 0, 1);
        release(0, 0);
    }
}

TEST_F(HomeBase, ShowsTheDaysNoticesOneByOne) {
    announce(1, "https://example.com/first");
    announce(2, "file:///phone/settings.json");
    announce(3, "https://example.com/last");
    // An empty text means that a web view is drawn without a page; "none" means that no web view
    // is drawn.
    const auto page = [this]() -> std::string {
        play(0.1f);
        for (const platform::Node* node : graphics->layer->drawnNodes()) {
            if (const auto* view = dynamic_cast<const platform::WebView*>(node)) return view->address();
        }
        return "none";
    };
    const auto logIn = [this](int daysLater) {
        // A day is 86'400'000'000 microseconds. Clearing the list and the mark makes the next
        // entry gather the notices anew, as after a login.
        platform::Clock::advance(daysLater * 86'400'000'000);
        account->noticeIds.clear();
        account->noticesScanned = false;
        enter();
    };
    logIn(0);
    // The last notice added comes first. It is hidden for a day, the other two just closed, and a
    // plain return to the home base doesn't bring them back.
    EXPECT_EQ(page(), "https://example.com/last");
    home->doButtonHideForOneDay();
    EXPECT_EQ(page(), "");  // nothing from the phone itself
    pressKey(platform::Key::Back);
    EXPECT_EQ(page(), "https://example.com/first");
    home->doButtonHidePopupNotice();
    EXPECT_EQ(page(), "none");
    EXPECT_EQ(home->subState, MAIN_NORMAL);
    enter();
    EXPECT_EQ(page(), "none");

    // On the same day the hidden third notice is left out and the list begins with the second; a
    // day later it begins with the third again.
    logIn(0);
    EXPECT_EQ(page(), "");
    logIn(1);
    EXPECT_EQ(page(), "https://example.com/last");
}

TEST_F(HomeBase, TellsOfAnAttackAfterTheNotices) {
    const DialogueManager* const dialogue = DialogueManager::Instance();
    account->campBattle.newRecord = true;
    announce(1, "https://example.com/");
    enter();
    EXPECT_EQ(home->subState, MAIN_NOTICE);
    EXPECT_FALSE(dialogue->isDialogueRunning());
    home->doButtonHidePopupNotice();
    EXPECT_TRUE(dialogue->isDialogueRunning());
    // Taps until the dialogue gives way to the history, however many lines it has, at a place
    // where no menu would answer.
    EXPECT_TRUE(until([&] {
        tap({372, 700});  // between the menus
        return home->subState == MAIN_HISTORY;
    }));
    play(1);
    EXPECT_TRUE(account->campBattle.newRecord) << "until its history is closed";
    pressKey(platform::Key::Back);
    EXPECT_TRUE(until([&] { return !account->campBattle.newRecord && home->subState == MAIN_NORMAL; }));
    tap(placeOf(0));
    EXPECT_EQ(selectedCode(), headquarters);
}

TEST_F(HomeBase, SendsItsTowersToTheCampOnce) {
    enter();
    EXPECT_TRUE(hears("107"));
    EXPECT_EQ(account->stageDeck.towers[0], account->findUnit(6005));
    EXPECT_EQ(account->stageDeck.towers[1], account->findUnit(6004));
    // The towers were sent at the first entry, so coming back must send nothing.
    enter();
    EXPECT_EQ(server.order("received"), "");
}
