/*
 * Plays the support and the battle screen of a guild's boss against the test server, from joining
 * a guild to leaving the result. Joining comes first, since the boss and the own member are
 * reached through the account's guild; the helper for the battle joins by itself, brings the boss
 * and fills both decks before it shows the screen. Tests then press keys by their text, change the
 * account's data in place or order the server to refuse or lose a message. They compare the screen
 * with the account, and several log in anew to see that the server holds the same.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildBossBattleManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildBossSupportManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "tests/fixtures/ModeTest.h"
#include "tests/fixtures/ServerMessage.h"

// Five supports with jewels bring the boss of a new member's guild.
class GuildBossScreens : public ModeTest {
protected:
    static constexpr int smallGuild = 1;
    static constexpr int guildOfEighteen = 12;

    void join(int guildId = smallGuild) {
        logIn();
        network->SendJoinGuildRequest(guildId);
        ASSERT_TRUE(settles());
        network->SendGuildWaiterInfoRequest();  // at which a guild approves
        ASSERT_TRUE(settles());
        // own() dereferences ownMember, so nothing may go on before the guild's data has brought
        // it.
        ASSERT_TRUE(until([this] { return account->guild.ownMember; }));
    }
    void openSupport() {
        enter(&NetworkManagerBase::SendGuildBossSupportInfoRequest, LOBBY_GUILD_BOSS_SUPPORT);
    }
    void support(const std::string& offer) {
        play(2);
        tapText(offer);
        ASSERT_TRUE(settles());
        play(2);
    }
    // Calls join() itself, so a test must not join before. Five supports of 200 points reach the
    // goal of 1000, and the wait ends when the account has heard that the boss is there. Only then
    // are the decks filled, one unit in each, and sent, so that a battle can start.
    void openBattle(int guildId = smallGuild) {
        join(guildId);
        for (int i = 0; i < 5; ++i) {
            network->SendGuildBossSupportRequest(true);
            ASSERT_TRUE(settles());
        }
        ASSERT_TRUE(until([this] { return boss().state == GUILD_BOSS_BATTLE; }));
        boss().decks[0].setLeader(account->findPlayer(1));
        boss().decks[1].addSlot(account->findPlayer(1013));
        network->SendGuildBossDeckChangedRequest(boss(), 3);
        ASSERT_TRUE(settles());
        enter(nullptr, LOBBY_GUILD_BOSS);
    }
    bool starts() {
        play(2);
        tapText("전투 시작");
        return fights();
    }
    // A unit takes damage as a negative change, whereas GuildBossInfo::addDamage() counts it as a
    // positive number.
    void hit(int damage) { units().boss->addDamage(-damage); }
    void giveUp() {
        hud->setPause();
        hud->doButtonPause(InGameUI::PAUSE_GIVE_UP);
    }
    void look(const std::string& picture) {
        // Quest messages would lie over the picture.
        lobby->questMessages.clear();
        play(framesPerSecond / 2);
        savePicture(picture);
    }

    // Both are looked up at each call instead of being kept, so tests can go on using them after a
    // new login. They need a guild whose data has arrived.
    GuildBossInfo& boss() const { return *account->guild.boss; }
    GuildMember& own() const { return *account->guild.ownMember; }
};

// ---- Support ----

TEST_F(GuildBossScreens, EachSupportCountsOnceUntilTheBossComes) {
    join();
    openSupport();
    const int jewels = account->get(ACCOUNT_JEWEL);
    // Stops at four supports, 800 of 1000 points, because the fifth brings the boss and ends this
    // screen.
    for (int i = 1; i <= 4; ++i) {
        support("+200 ");
        EXPECT_TRUE(label(std::to_string(10 - i) + "/10"));
        EXPECT_TRUE(until([&] { return label(std::to_string(200 * i) + "/1000"); }));
        EXPECT_EQ(own().supportPoints, 200 * i);
    }
    EXPECT_GT(label("Player")->position.y, label(account->guild.master->user->name)->position.y);

    auto* const screen = lobby->screen<LobbyGuildBossSupportManager>();
    // The second press comes before any frame or reply. Only one may count: 4 + 1 = 5 supports,
    // and 5 * 30 = 150 jewels.
    for (int press = 0; press < 2; ++press) screen->doButtonSupport(boss().jewelOffer);
    ASSERT_TRUE(until([this] { return popupShows(861); }));
    EXPECT_TRUE(label("1000/1000"));
    EXPECT_EQ(own().supportsToday, 5);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels - 150);
    answerPopup(true);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    expectSameAfterNewLogin();
}

TEST_F(GuildBossScreens, ASupportThatIsRefusedOrLostIsNotCounted) {
    join();
    openSupport();
    // First the server refuses the support, then the connection is lost with its reply. Neither
    // may leave a count behind, in the game or on the server: after the third try the new login
    // still shows one support and 100 points.
    server.order("result 150 52");
    support("+100 ");
    readError();
    EXPECT_EQ(own().supportsToday, 0);

    server.order("close-after 150");
    support("+100 ");
    readError();
    EXPECT_EQ(own().supportsToday, 0);

    support("+100 ");
    EXPECT_EQ(own().supportsToday, 1);
    expectSameAfterNewLogin();
    EXPECT_EQ(own().supportsToday, 1);
    EXPECT_EQ(own().supportPoints, 100);
}

TEST_F(GuildBossScreens, SupportsEndAtTenAndComeBackWithTheDay) {
    join();
    // Two more than the limit of ten: 10 - 12 must be shown as 0 and not as a negative number.
    own().supportsToday = 12;
    openSupport();
    EXPECT_EQ(label("/10")->text().front(), '0');
    support("+200 ");
    // With no support left the key sends nothing.
    EXPECT_EQ(server.order("received"), "");

    platform::Clock::advance(account->getRemainTime(TIMER_GUILD_SUPPORT) * 1'000'000);
    play(1);
    EXPECT_TRUE(label("10/10"));
}

TEST_F(GuildBossScreens, BothShowAnyNameAndOutliveMembersBossAndGuild) {
    openBattle(guildOfEighteen);
    GuildInfo& guild = account->guild;
    int share = 0;
    // The values rise along the member list, so putting the highest first has to turn the order
    // round. The boss gets plain pointers to members that the guild owns.
    for (const auto& member : guild.members) {
        member->supportPoints = 50 * ++share;
        member->bossDamage = 30'000 * share;
        boss().addJoinMember(member.get());
    }
    boss().reOderJoinMembers();
    // One name with a markup tag, a format specifier, a byte that is not valid UTF-8, and more
    // letters than the row has room for.
    own().user->name = "<c>%s\xff and far too long";
    // In doubles 0.29 * 100 lies just below 29, so cutting off such a product would show 28%.
    boss().value = boss().maxHp * 29 / 100;
    look("guild-boss-ranking");
    EXPECT_TRUE(label("29%"));
    EXPECT_TRUE(label("%s"));
    EXPECT_FALSE(label("too long"));

    lobby->setState(LOBBY_HOME, false);
    boss().state = GUILD_BOSS_SUPPORT;
    boss().value = 400;
    openSupport();
    look("guild-support-ranking");
    EXPECT_TRUE(label("%s"));
    EXPECT_FALSE(label("too long"));

    // The support screen stays open while its guild shrinks to one member without units. With a
    // goal and a maximum of 0, both screens must show zeros instead of dividing.
    guild.members[0]->user->members.clear();
    while (guild.members.size() > 1) guild.removeMember(guild.members.back()->user->userId);
    boss().supportGoal = boss().maxHp = 0;
    play(2);
    EXPECT_TRUE(label("0/0"));
    lobby->setState(LOBBY_GUILD_BOSS, false);
    play(2);
    EXPECT_TRUE(label("0%"));
    EXPECT_TRUE(popupShows(867));

    // The guild is released while the popup is still open, so the answer has to find its way home
    // without a boss or a member.
    ServerMessage(Message::GuildFiredNotify).u64(0).arrive();
    guild.release();
    answerPopup(true);
    EXPECT_TRUE(ScreenTest::reaches(LOBBY_HOME));
}

// ---- Battle ----

TEST_F(GuildBossScreens, EachKeyEditsItsOwnDeck) {
    openBattle();
    // Both keys open the same screen in the same mode; only guildBossDeck tells which deck is
    // edited.
    for (const auto& [x, deck] :
         {std::pair{550.0f, GUILD_BOSS_FIRST_DECK}, {1000.0f, GUILD_BOSS_SECOND_DECK}}) {
        tap({x, 604});
        ASSERT_EQ(lobby->state, LOBBY_UNIT_SELECT);
        auto* const editor = lobby->screen<LobbyUnitSelect>();
        EXPECT_EQ(editor->deckMode, DECK_MODE_GUILD_BOSS);
        EXPECT_EQ(editor->guildBossDeck, deck);
        lobby->setState(LOBBY_GUILD_BOSS, false);
        play(2);
    }
}

TEST_F(GuildBossScreens, TheRankingStartsWithThePlayerAlsoWhenTheAccountComesAnew) {
    openBattle();
    EXPECT_TRUE(label("Player"));
    // The battle screen stays open while the client asks for its data again. Waiting for these
    // requests puts the second look at the ranking after them.
    server.order("send 0x1008");
    ASSERT_TRUE(hears("23 26 118 163"));
    play(1);
    EXPECT_TRUE(label("Player"));
}

TEST_F(GuildBossScreens, ThreeBattlesAreGivenUpOrLostAndLeaveTheirDamage) {
    openBattle();
    uint64_t damage = 0;
    // The first and third battles are given up, the second runs out of time. Each has to use up
    // one of the three and keep its damage.
    for (int left = 2; left >= 0; --left) {
        ASSERT_TRUE(starts());
        EXPECT_EQ(battle->stage.type, BATTLE_GUILD_BOSS);
        hit(5000);
        // giveUp() returns nothing, so the assignment is cast to void to give both branches the
        // same type.
        left == 1 ? void(battle->stage.timeLeft = 0) : giveUp();
        ASSERT_TRUE(showsResult());
        ASSERT_EQ(leaveResult(), LOBBY_GUILD_BOSS);
        // A lower bound, as the units of the decks may strike too.
        EXPECT_GE(own().bossDamage, damage + 5000);
        damage = own().bossDamage;
        EXPECT_LE(boss().value, boss().maxHp - damage);
        EXPECT_TRUE(label(std::to_string(damage)));
        EXPECT_TRUE(label(std::to_string(left) + "/3"));
    }
    // A fourth start is turned down in the game itself, without asking the server.
    tapText("전투 시작");
    EXPECT_FALSE(network->isWaiting());
    EXPECT_FALSE(canvas->isInBattle());
    expectSameAfterNewLogin();
    EXPECT_EQ(own().bossDamage, damage);
}

TEST_F(GuildBossScreens, TheLastBlowComesWithTheEndOfTheBattle) {
    openBattle();
    ASSERT_TRUE(starts());
    // Damage is reported about once a second. Starting that count anew leaves the blow pending
    // when the battle ends, so it has to go out with the end.
    boss().resetDamage();
    hit(1'000'000);
    ASSERT_TRUE(reaches(BATTLE_WON));
    ASSERT_TRUE(showsResult());
    EXPECT_EQ(leaveResult(), LOBBY_GUILD_MAIN);
    EXPECT_EQ(boss().state, GUILD_BOSS_OVER);
    expectSameAfterNewLogin();
    EXPECT_EQ(boss().level, 1) << "the next one comes with the next day";
}

TEST_F(GuildBossScreens, TheGuildMayWinWhileTheOwnBattleStandsStill) {
    openBattle();
    // In none of these states does the battle run. The news of the guild's victory must not change
    // the state at once, but has to be remembered until the battle can move on to BATTLE_WON.
    for (const int state : {BATTLE_LOADING, BATTLE_BOSS_ENTERS, BATTLE_PAUSED}) {
        SCOPED_TRACE(state);
        play(2);
        tapText("전투 시작");
        ASSERT_TRUE(until([this] { return canvas->isInBattle(); }));
        // A pause needs a running battle, so this round goes through BATTLE_RUNNING first.
        if (state == BATTLE_PAUSED) {
            ASSERT_TRUE(reaches(BATTLE_RUNNING));
            play(2);
            hud->setPause();
        }
        ASSERT_TRUE(reaches(state));
        ServerMessage(Message::GuildBossChangedNotify).u8(3).u64(1).arrive();
        play(1);
        EXPECT_EQ(battle->state, state);
        // A paused battle does not go on by itself. Giving it up still has to count as won,
        // because the boss is already beaten.
        if (state == BATTLE_PAUSED) hud->doButtonPause(InGameUI::PAUSE_GIVE_UP);
        ASSERT_TRUE(reaches(BATTLE_WON));
        ASSERT_TRUE(showsResult());
        ASSERT_EQ(leaveResult(), LOBBY_GUILD_MAIN);

        // Puts the boss back into battle so that the next round can enter the screen again.
        boss().state = GUILD_BOSS_BATTLE;
        enter(nullptr, LOBBY_GUILD_BOSS);
    }
}

TEST_F(GuildBossScreens, ABattleSurvivesRefusalsAndLostConnections) {
    openBattle();
    server.order("result 152 52");
    tapText("전투 시작");
    readError();
    EXPECT_EQ(own().bossBattlesToday, 0);

    // The reply to the start is lost here, yet the battle has to begin. Its end is then refused,
    // which still leads back to the boss screen.
    server.order("close-after 152");
    ASSERT_TRUE(starts());
    server.order("result 154 52");
    giveUp();
    readError();
    ASSERT_EQ(arrival(), LOBBY_GUILD_BOSS);

    ASSERT_TRUE(starts());
    // The connection is lost in the middle of the battle and has to be back before the blow is
    // struck.
    server.order("close");
    play(framesPerSecond);
    ASSERT_TRUE(settles());
    boss().resetDamage();
    hit(50'000);
    // The server gets the end of the battle but its reply is lost. Were the damage counted again
    // on a second try, 50,000 would become at least 100,000, hence the upper bound below.
    server.order("lose-reply 154");
    giveUp();
    ASSERT_TRUE(showsResult());
    ASSERT_EQ(leaveResult(), LOBBY_GUILD_BOSS);
    // The refused start used up nothing, the two battles that were fought did: 3 - 2 = 1.
    EXPECT_TRUE(label("1/3"));
    expectSameAfterNewLogin();
    EXPECT_EQ(own().bossBattlesToday, 2);
    EXPECT_GE(own().bossDamage, 50'000u);
    EXPECT_LT(own().bossDamage, 100'000u);
}
