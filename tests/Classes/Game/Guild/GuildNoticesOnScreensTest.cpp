/*
 * Brings the player to each place where a guild's notices can reach him, sends him every notice
 * there, and then proves that the screens still react by walking home. places() lists the places,
 * goTo() builds a fresh guild and opens one, and notices() gives what arrives there. Each place is
 * visited three times: once for all ordinary notices in a row and once each for being fired and
 * for the guild's dismissal. The guild shown exists only in the client, while the server keeps
 * another one so that it can answer the screens' requests.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildBossBattleManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildDungeonManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMissionManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildOccupationManager.h"
#include "tests/fixtures/GuildTest.h"
#include "tests/fixtures/ScreenTest.h"

// Other members act at any moment: every notice of the guild arrives wherever the player can be.
class GuildNoticesOnScreens : public ScreenTest {
protected:
    using Main = LobbyGuildMain;
    using Entry = LobbyGuildManager;
    using Lands = LobbyGuildOccupationManager;
    using Missions = LobbyGuildMissionManager;

    static constexpr uint64_t other = 11;  // a member, as is the next one
    static constexpr uint64_t applicant = 21;

    struct Place {
        const char* name;
        eLobbyState screen;          // from the home base
        std::function<void()> open;  // what is done there
        // Follows the screen unless a place names another state. The initialiser reads the field
        // above, so screen has to be declared before it.
        int state = screen;          // of the lobby then
    };

    void SetUp() override {
        ScreenTest::SetUp();
        ASSERT_NO_FATAL_FAILURE(logIn());
        network->SendJoinGuildRequest(1);  // for what the screens ask of the server
        ASSERT_TRUE(settles());
    }

    template <class Screen>
    Screen& the() const {
        return *lobby->screen<Screen>();
    }

    // ---- What arrives ----

    // Only the client knows of this guild.
    GuildMessage ownGuild() const {
        GuildMessage message;
        message.level = 1;
        message.members = {{.userId = account->userId, .role = GUILD_MASTER, .present = true},
                           {.userId = other, .bossDamage = 100},
                           {.userId = other + 1}};
        // Gives the boss's first deck a unit, which emptyBossDeck below takes out again.
        message.members[0].bossDecks[0] = account->findPlayer(1)->uid;
        message.waiters = {applicant, applicant + 1};
        return message;
    }

    // All but those that take the guild away.
    std::vector<ServerMessage> notices() const {
        const auto change = [](int kind) { return ServerMessage(Message::GuildNotify).u16(kind); };
        const auto boss = [](int kind) { return ServerMessage(Message::GuildBossChangedNotify).u8(kind); };
        const auto mission = [](bool renewed) {
            ServerMessage message(Message::GuildMissionChangedNotify);
            return message.u64(other).u32(0).u32(9999).u32(5).u8(5).u32(0).u8(renewed);
        };
        // The order matters. Notices about the member called other come before 106 removes him,
        // and two whole guilds follow at the end. Some numbers are far out of the ordinary, such
        // as 200 for a byte or 0xffffffff for an amount, so that no screen can rely on small ones.
        return {
            GuildMessage::withUser(change(100).u64(other).u8(1), other),
            change(101).u64(other),
            GuildMessage::withMember(change(102), {.userId = 30}),
            change(103).u64(applicant),
            GuildMessage::withUser(change(104), applicant + 2).u64(0),
            GuildMessage::withMember(change(105), {.userId = applicant + 1}),
            change(107).u64(other).u8(200),
            change(108).u64(other + 1),
            change(110).u8(200),
            change(111).u8(200),
            change(112).u64(other).u8(1).u32(0xffffffff),
            change(113).u64(other).u8(ASSET_JEWEL).u32(1).u32(200).u32(20),
            change(114).u64(other).u32(20),
            change(115).text(""),
            ServerMessage(Message::GuildBossBattleInfoNotify).u8(1).u64(other).u32(500),
            boss(5).u64(other).u32(0).u32(900).u64(100),
            boss(2).u32(0),
            boss(3).u64(1),
            boss(4).u8(200).u64(0),
            boss(1).u8(1).u8(GUILD_BOSS_BATTLE).u64(100).u64(0),
            mission(false),
            mission(true),
            ServerMessage(Message::GuildChatNotify).u64(other).u64(0).text("Hello"),
            ServerMessage(Message::GuildHistoryNotify).u64(0).text("News"),
            change(106).u64(other),
            ownGuild().behind(ServerMessage(Message::GuildInfoCast).u16(255)),
            ownGuild().behind(ServerMessage(Message::GuildApprovedNotify)).u64(0),
        };
    }

    // ---- Where the player is ----

    std::vector<Place> places() {
        // The helpers below run only when goTo() opens a place, long after this function has
        // returned. The entries therefore hold copies of them; references would point at locals
        // that are gone.
        const auto stay = [] {};
        const auto showPage = [this](bool creation) {
            the<Entry>().doButtonSignUp(creation);
            settles();
            play(0.8f);
            EXPECT_EQ(the<Entry>().state, creation ? Entry::CREATION : Entry::LISTS);
        };
        // The second argument is a key to press once the member's popup is open, as the details
        // and the question need a selected member.
        const auto showMember = [this](uint64_t userId, void (Main::*press)() = nullptr) {
            the<Main>().doButtonShowBuildingInfo(userId);
            if (press) (the<Main>().*press)();
        };
        const auto showList = [this](int kind) {
            the<Main>().doButtonContents(Main::CONTENT_MEMBERS);
            the<Main>().setMemberList(kind);
        };
        const auto askToSend = [this](int unit = 0) {
            the<Missions>().doButtonSelectMissionBar(1);
            the<Missions>().doButtonSelectUnit(account->getPlayerInList(unit)->get(PLAYER_ID));
            // The start key takes the mission's number and not its place in the list, so the
            // number is read from the mission at index 1.
            the<Missions>().doButtonMissionStart(account->guild.missions[1]->get(GUILD_MISSION_NUMBER));
            EXPECT_TRUE(popup->isVisible());
        };
        // The count lives in the lambda and goes up with each visit, so the three visits send
        // units 0, 1 and 2. The server keeps a unit away once it was sent, even though the
        // client's guild is loaded anew.
        const auto send = [=, this, unit = 0]() mutable {
            askToSend(unit++);
            answerPopup(true);
            EXPECT_TRUE(until([this] { return label("확인"); }));
        };
        const auto showLandPopup = [this](void (Lands::*press)()) {
            // Puts away what the screen may show on entry, so that the key is pressed from its
            // idle state.
            the<Lands>().subState = Lands::IDLE;
            (the<Lands>().*press)();
        };
        // The editor lets nobody go with an empty deck.
        const auto emptyBossDeck = [this] {
            // The editor is opened while the deck still has its unit, which is then removed
            // directly. Leaving the editor with an empty deck is what the way home has to cope
            // with.
            the<LobbyGuildBossBattleManager>().doButtonEditDeck0();
            account->guild.boss->decks[0].removeSlot(account->findPlayer(1));
        };
        const auto showDungeon = [this] { the<LobbyGuildDungeonManager>().doButtonSelectDungeon(0); };
        const auto editDungeonDeck = [=, this] {
            // The deck is filled before the editor opens, so that one has units to start with.
            account->guildDungeon.deck.addSlotIdx(account->findPlayer(1), 0);
            account->guildDungeon.deck.addSlotIdx(account->findPlayer(1013), 1);
            showDungeon();
            the<LobbyGuildDungeonManager>().doButtonSetDeck();
        };

        // Most places stay on the screen they start from. The fifth value... names the state where
        // opening a place leads elsewhere, as the shop does with LOBBY_ONE_SHOP.
        return {
            {"entry", LOBBY_GUILD_SEARCH, stay},
            {"guild lists", LOBBY_GUILD_SEARCH, [=] { showPage(false); }},
            {"creation", LOBBY_GUILD_SEARCH, [=] { showPage(true); }},

            {"map", LOBBY_GUILD_MAIN, stay},
            {"chat", LOBBY_GUILD_MAIN, [this] { lobby->doButtonChatOn(); }},
            {"own", LOBBY_GUILD_MAIN, [=, this] { showMember(account->userId); }},
            {"member", LOBBY_GUILD_MAIN, [=] { showMember(other); }},
            {"detail", LOBBY_GUILD_MAIN, [=] { showMember(other, &Main::doButtonShowMemberDetailInfo); }},
            {"question about a member", LOBBY_GUILD_MAIN,
             [=] { showMember(other, &Main::doButtonFireMember); }},
            {"options", LOBBY_GUILD_MAIN, [this] { the<Main>().doButtonOption(); }},
            {"members", LOBBY_GUILD_MAIN, [=] { showList(Main::LIST_BY_ROLE); }},
            {"applicants", LOBBY_GUILD_MAIN, [=] { showList(Main::LIST_APPLICANTS); }},
            {"shop", LOBBY_GUILD_MAIN, [this] { the<Main>().doButtonContents(Main::CONTENT_SHOP); },
             LOBBY_ONE_SHOP},
            {"game's options", LOBBY_GUILD_MAIN, [this] { lobby->doShowOption(0); }, LOBBY_OPTION},

            {"missions", LOBBY_GUILD_MISSION, stay},
            {"question about a mission", LOBBY_GUILD_MISSION, askToSend},
            {"mission's coins", LOBBY_GUILD_MISSION, send},
            {"support", LOBBY_GUILD_BOSS_SUPPORT, stay},
            {"boss", LOBBY_GUILD_BOSS, stay},
            {"boss's deck", LOBBY_GUILD_BOSS, emptyBossDeck, LOBBY_UNIT_SELECT},

            {"dungeons", LOBBY_GUILD_DUNGEON, stay},
            {"dungeon's panel", LOBBY_GUILD_DUNGEON, showDungeon},
            {"dungeon's deck", LOBBY_GUILD_DUNGEON, editDungeonDeck, LOBBY_UNIT_SELECT},
            {"lands", LOBBY_GUILD_OCCUPATION, stay},
            {"lands' ranking", LOBBY_GUILD_OCCUPATION, [=] { showLandPopup(&Lands::doButtonRanking); }},
            {"lands' contributions", LOBBY_GUILD_OCCUPATION,
             [=] { showLandPopup(&Lands::doButtonContribution); }},
            {"lands' rules", LOBBY_GUILD_OCCUPATION, [=] { showLandPopup(&Lands::doButtonRule); }},
        };
    }

    void goTo(const Place& place) {
        GuildInfo& guild = account->guild;
        if (place.screen == LOBBY_GUILD_SEARCH) {
            // The entry is for players without a guild, so the one from the last visit has to be
            // given up before the screen opens.
            guild.leave();
            guild.release();
        } else {
            ownGuild().load();
            // Set before the support screen opens, since that screen belongs to the boss's support
            // phase.
            if (place.screen == LOBBY_GUILD_BOSS_SUPPORT) guild.boss->state = GUILD_BOSS_SUPPORT;
            lobby->setState(LOBBY_GUILD_MAIN, true);
        }
        lobby->setState(place.screen, true);
        frames(1);
        place.open();
        ASSERT_TRUE(settles());
        frames(2);
        // Without this check a place that failed to open would be tested as some other screen and
        // could pass.
        ASSERT_EQ(lobby->state, place.state);
    }

    // With the back key, and with taps where only those close a popup.
    void expectWayHome() {
        // The way home may take several presses, one for each popup or screen. The limit of 60
        // turns a screen that no longer reacts into a failure instead of an endless loop.
        for (int step = 0; step < 60 && lobby->state != LOBBY_HOME; ++step) {
            const bool needsTap =
                lobby->state == LOBBY_GUILD_OCCUPATION && the<Lands>().subState > Lands::INTRO;
            // The coins of a mission are closed with their own key, and the back key follows in
            // the same step.
            if (lobby->state == LOBBY_GUILD_MISSION && label("확인")) tapText("확인");
            needsTap ? tap({20, 20}) : pressKey(platform::Key::Back);
            play(0.15f);
            settles();
        }
        ASSERT_EQ(lobby->state, LOBBY_HOME);
        ASSERT_TRUE(until([this] { return !popup->isVisible(); }));
        // Text boxes lie on the layer beside the screens, so one that was not removed would remain
        // visible at home.
        for (const int box : {BOX_SEARCH, BOX_NAME, BOX_NOTICE, BOX_CHAT})
            EXPECT_FALSE(graphics->layer->findByTag(box)) << box;
    }

    void expectAnswersAfterNotices(const Place& place) {
        ASSERT_NO_FATAL_FAILURE(goTo(place));
        for (const ServerMessage& notice : notices()) {
            EXPECT_EQ(notice.arrive(), 0);
            // One frame after each notice lets the screen draw the changed guild before the next
            // one comes. Stale pointers to members would be used here.
            frames(1);
        }
        expectWayHome();
    }

    // Only the main screen tells of it. Those of missions and boss give way by themselves.
    void expectWayOutAfterLoss(const Place& place, int loss, int text) {
        ASSERT_NO_FATAL_FAILURE(goTo(place));
        ServerMessage(loss).u64(0).arrive();
        frames(2);
        // The state counts here and not the screen the place started from. The shop is opened from
        // the main screen but stands at LOBBY_ONE_SHOP, so no popup is expected there.
        EXPECT_EQ(popupShows(text), place.state == LOBBY_GUILD_MAIN);
        if (popup->isVisible()) answerPopup(true);
        // A request that was open when the guild was lost must not leave the client waiting.
        EXPECT_FALSE(network->isWaiting());
        frames(1);

        for (const int state :
             {LOBBY_GUILD_MAIN, LOBBY_GUILD_MISSION, LOBBY_GUILD_BOSS, LOBBY_GUILD_BOSS_SUPPORT})
            EXPECT_NE(lobby->state, state);
        expectWayHome();
    }
};

TEST_F(GuildNoticesOnScreens, EachLeavesEveryPlaceAnswering) {
    for (const Place& place : places()) {
        // The helpers are shared by all places, so a failure inside them would not tell where the
        // player was without this name.
        SCOPED_TRACE(place.name);
        // A fatal failure ends only the helper in which it happens. The wrapper stops the test as
        // well, since the next visit would start from an unknown state.
        ASSERT_NO_FATAL_FAILURE(expectAnswersAfterNotices(place));
        ASSERT_NO_FATAL_FAILURE(expectWayOutAfterLoss(place, Message::GuildFiredNotify, 757));
        ASSERT_NO_FATAL_FAILURE(expectWayOutAfterLoss(place, Message::GuildDismissNotify, 751));
    }
}
