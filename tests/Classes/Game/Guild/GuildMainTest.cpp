/*
 * Drives the guild's main screen with taps, keys, popup answers and server notices, then compares
 * its fields, the visible texts and the guild's data with what should follow. Each test starts in
 * a guild that the server knows as well. Tests that call pretend() replace it in the client alone,
 * so they check only what the client does. Those that end with expectSameAfterNewLogin() keep the
 * server's guild and prove that a change has lasted. Requests are counted through
 * server.order("received"), which also empties the record, so each reading covers only what was
 * sent since the last one.
 */
#include <algorithm>

#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "tests/fixtures/GuildTest.h"
#include "tests/fixtures/ScreenTest.h"

// The guild's main screen with its popups. The player has founded a guild, to which four
// others have applied.
class GuildMain : public ScreenTest {
protected:
    using Screen = LobbyGuildMain;
    static constexpr uint64_t applicant = 101;  // the first; the others follow

    // The steps build on each other: the login comes before the request that founds the guild, and
    // the answer must have settled before the screen is fetched and entered.
    void SetUp() override {
        ScreenTest::SetUp();
        ASSERT_NO_FATAL_FAILURE(logIn());
        network->SendCreateGuildRequest("Guild", 1, 1);
        network->setPostAction(nullptr);
        ASSERT_TRUE(settles());
        screen = lobby->screen<Screen>();
        enter();
        lobby->resetQuestMessage();  // they would cover the pictures
        // The answer is thrown away on purpose. Reading empties the record, so a test that expects
        // "148" or "" does not find the requests of this setup.
        server.order("received");
    }

    // Without the popup that asks for his presence.
    void enter() {
        // Home comes first so that the main screen is entered anew even when the lobby is already
        // there. Tests use this to get from an open popup or the chat back to the bare map.
        lobby->setState(LOBBY_HOME, false);
        lobby->setState(LOBBY_GUILD_MAIN, true);
        // The popup comes up only while the presence is unreported, so there may be nothing to
        // close here.
        if (screen->subState != Screen::POPUP_NONE) screen->doButtonHideDetailInfo();
        frames(2);
    }
    // The approval counts as done only when text 770 shows, and that popup has to be answered
    // before the next step. The record of requests is empty again afterwards. A failed ASSERT
    // leaves only this helper, not the test that calls it.
    void approve(uint64_t userId) {
        screen->doButtonWaiterApprove(userId);
        ASSERT_TRUE(until([this] { return popupShows(770); }));
        answerPopup(true);
        server.order("received");
    }
    // Only the client knows of this guild. The player is its first member.
    void pretend(int ownRole, std::vector<GuildMessage::Member> others, std::vector<uint64_t> waiters = {}) {
        GuildMessage message;
        message.members = std::move(others);
        // The player goes in front of the others whatever his role is, so callers list only the
        // other members. With soldiers(1) the guild has the player at index 0 and user 11 at index
        // 1.
        message.members.insert(message.members.begin(), {.userId = account->userId, .role = ownRole});
        message.waiters = std::move(waiters);
        message.load();
    }
    // User ids count up from 11, so soldiers(2) gives the users 11 and 12. Roles keep their
    // default, and tests that need others set them afterwards.
    static std::vector<GuildMessage::Member> soldiers(int count) {
        std::vector<GuildMessage::Member> members(count);
        for (int i = 0; i < count; ++i) members[i].userId = 11 + i;
        return members;
    }
    // Holds only the kind so far. The caller appends the fields that belong to it and then lets it
    // arrive, as in change(106).u64(11).arrive(), which takes member 11 out of the guild.
    static ServerMessage change(int kind) { return ServerMessage(Message::GuildNotify).u16(kind); }

    // Those of the texts that show, from the top down.
    std::string fromTop(std::vector<std::string> texts) const {
        // Texts without a label have to go before the sort, which reads the position of each label
        // and would otherwise follow a null pointer.
        std::erase_if(texts, [this](const std::string& text) { return !label(text); });
        // Labels higher on the screen have the greater y, hence the minus sign for an order from
        // the top down.
        std::ranges::sort(texts, {}, [this](const std::string& text) { return -label(text)->position.y; });
        std::string joined;
        for (const std::string& text : texts) joined += (joined.empty() ? "" : " ") + text;
        return joined;
    }

    // Bound once, when the fixture is built, and still read after a new login. The account must
    // therefore stay the same object through the whole test.
    GuildInfo& guild = account->guild;
    Screen* screen = nullptr;
};

TEST_F(GuildMain, AsksForPresenceUntilItIsReported) {
    // Entering the screen in SetUp() closed the popup, so the screen is initialised again to bring
    // it back.
    screen->init();
    frames(1);
    ASSERT_EQ(screen->subState, Screen::POPUP_OWN);
    tapText("출석하기");
    ASSERT_TRUE(until([this] { return guild.ownMember->presenceDone; }));
    EXPECT_EQ(guild.ownMember->contribution, 20u);
    frames(1);
    // The button is pressed again after the presence is done. The record must still hold a single
    // 148, so the second press may not send anything.
    tapText("출석하기");
    EXPECT_EQ(server.order("received"), "148");

    screen->init();
    EXPECT_EQ(screen->subState, Screen::POPUP_NONE);
}

// The presence is still unreported here, so without the quest init() would open the popup. Move 24
// has to lead to the missions and 25 to the boss support, and the move is used up afterwards so
// that it cannot lead away a second time.
TEST_F(GuildMain, AGuideQuestLeadsOnWithoutThePopup) {
    for (const auto& [move, state] : {std::pair{24, LOBBY_GUILD_MISSION}, {25, LOBBY_GUILD_BOSS_SUPPORT}}) {
        lobby->guideQuestMove = move;
        lobby->setState(LOBBY_GUILD_MAIN, false);
        screen->init();
        EXPECT_EQ(screen->subState, Screen::POPUP_NONE);
        EXPECT_TRUE(reaches(state));
        EXPECT_EQ(lobby->guideQuestMove, LobbyManager::noMove);
    }
}

TEST_F(GuildMain, TheBossShowsItsPhase) {
    GuildBossInfo& boss = *guild.boss;
    // The percentage is value over whole: 290 of 1000 gives 29%. A whole of 0 must give 0% and not
    // a division by zero. The shifted pair fits into 64 bits, but 29 << 57 times 100 does not, so
    // a calculation that multiplies first would overflow and miss the 29%. A boss that is over
    // shows neither number nor key.
    const struct {
        int state;
        uint64_t value;
        uint64_t whole;
        std::string expected;
    } cases[] = {
        {GUILD_BOSS_SUPPORT, 290, 1000, "29% 보스 지원"},
        {GUILD_BOSS_SUPPORT, 290, 0, "0% 보스 지원"},
        {GUILD_BOSS_OVER, 290, 1000, ""},
        {GUILD_BOSS_BATTLE, 29ull << 57, 100ull << 57, "29% 보스 전투"},
        {GUILD_BOSS_BATTLE, 290, 0, "0% 보스 전투"},
    };
    for (const auto& c : cases) {
        boss.state = c.state;
        boss.value = c.value;
        boss.maxHp = c.whole;
        // For 100 << 57 the cast keeps only the low 32 bits, which are 0. The 29% expected in that
        // case can therefore come only from maxHp, the whole that counts in battle.
        boss.supportGoal = static_cast<int>(c.whole);
        frames(1);
        EXPECT_EQ(fromTop({"29%", "0%", "보스 지원", "보스 전투"}), c.expected);
    }

    // Ten supports are on record, but the timer belongs to another day, so the next frame has to
    // set the count back to 0.
    guild.ownMember->supportsToday = 10;
    account->timers[TIMER_GUILD_SUPPORT] = {};  // of another day
    frames(1);
    EXPECT_EQ(guild.ownMember->supportsToday, 0);
    // The last case left the boss in battle, which is why this text is there to be tapped.
    tapText("보스 전투");
    EXPECT_EQ(lobby->state, LOBBY_GUILD_BOSS);
}

// With the player there are 32 members for 30 plots. The plots 0, 1, 15 and 29 stand for both ends
// and the middle, and plot n must open guild.members[n].
TEST_F(GuildMain, EachPlotOpensItsMemberUnlessTheChatCoversIt) {
    pretend(GUILD_MASTER, soldiers(31));  // two more than there are plots
    // No expectation reads this level. It is there for the saved picture, which then has a number
    // of three digits to draw.
    guild.members[1]->user->level = 255;
    play(3);
    savePicture("guild-full");

    const KSAnimationInfo* const ani = graphics->findAnimation("guild");
    for (const int plot : {0, 1, 15, 29}) {
        // The position comes from the animation itself, so the taps follow the plots if the
        // drawing is moved.
        tap(graphics->getObjPos(ani, 29, 1, plot));
        EXPECT_EQ(screen->selectedMember, guild.members[plot].get());
        // An open popup would lie over the map, so it is closed before the next plot is tapped.
        screen->doButtonHideDetailInfo();
        frames(2);
    }
    lobby->doButtonChatOn();
    play(1);
    // Plot 1 opened its member in the loop above, so if nothing opens now, the chat is the reason.
    tap(graphics->getObjPos(ani, 29, 1, 1));
    EXPECT_EQ(screen->subState, Screen::POPUP_NONE);
}

TEST_F(GuildMain, TheBackKeyLeadsThroughItsPopupsBeforeItLeaves) {
    pretend(GUILD_MASTER, soldiers(1));
    screen->doButtonOption();
    frames(2);
    pressKey(platform::Key::Back);
    frames(2);
    EXPECT_EQ(screen->subState, Screen::POPUP_NONE);

    // The details belong to the selected member, so his popup has to be opened first. The back key
    // then goes the same way in reverse: details, member, map.
    screen->doButtonShowBuildingInfo(11);
    screen->doButtonShowMemberDetailInfo();
    frames(2);
    for (const int expected : {Screen::POPUP_MEMBER, Screen::POPUP_NONE}) {
        // Makes sure that the key brings about the change and that the popup was not in the
        // expected state already.
        EXPECT_NE(screen->subState, expected);
        pressKey(platform::Key::Back);
        frames(2);
        EXPECT_EQ(screen->subState, expected);
    }
    pressKey(platform::Key::Back);
    EXPECT_TRUE(reaches(LOBBY_HOME));
}

// Rows stand for the player's own role, columns for the other member's, and each string lists the
// keys from the top down. Row 3, column 1 reads "승급 강등 추방": that member can be promoted, demoted
// and expelled. A master as the other member gets no keys in any row.
TEST_F(GuildMain, TheKeysOfAMemberDependOnBothRoles) {
    const std::array<std::array<std::string, 5>, 6> expected{{
        {},
        {},
        {"승급", "강등", "", "", ""},
        {"승급 추방", "승급 강등 추방", "강등 추방", "추방", ""},
        {"승급 위임 추방", "승급 강등 위임 추방", "승급 강등 위임 추방", "강등 위임 추방", ""},
        {},  // no role that the game knows
    }};
    pretend(GUILD_MEMBER, soldiers(1));
    screen->doButtonShowBuildingInfo(11);
    play(1);
    for (int own = 0; own < std::ssize(expected); ++own) {
        for (int other = 0; other <= GUILD_MASTER; ++other) {
            const std::string name = "guild-keys-" + std::to_string(own) + "-" + std::to_string(other);
            const std::string& keys = expected[own][other];
            // Both roles are written straight into the members, so one loaded guild serves all 30
            // pairs. The frame that follows lets the screen build its keys anew.
            guild.ownMember->role = own;
            guild.findMember(11)->role = other;
            frames(1);
            EXPECT_EQ(fromTop({"승급", "강등", "위임", "추방"}), keys) << name;
            // One entry is there without any keys. Otherwise it is the number of keys plus one:
            // "승급 추방" has one space, so two keys and a length of 3.
            EXPECT_EQ(screen->getGuildInfoMenuLen(), keys.empty() ? 1 : 2 + std::ranges::count(keys, ' '))
                << name;
            if (own == GUILD_SUB_MASTER || own == GUILD_COMMANDER) savePicture(name);
        }
    }
}

// The player is at index 0, and the three approved applicants follow at 1, 2 and 3 in the order of
// their approval.
TEST_F(GuildMain, ChangesOfMembersLastAndKeepTheirPlots) {
    approve(applicant);
    approve(applicant + 1);
    approve(applicant + 2);
    screen->doButtonShowBuildingInfo(applicant + 1);
    for (const auto& [key, role] : {std::pair{"승급", 1}, {"승급", 2}, {"강등", 1}}) {
        frames(1);
        tapText(key);
        // The role is read at index 2 each time, so the wait succeeds only if the member keeps his
        // place while his role goes to 1, 2 and back to 1. The request must be over as well before
        // the next key is tapped.
        ASSERT_TRUE(until([&] { return guild.members[2]->role == role && !network->isWaiting(); }));
    }

    screen->doButtonShowBuildingInfo(applicant);
    screen->doButtonFireMember();
    answerPopup(true);
    // The member's popup closes with the answer, before the server's reply has brought up text
    // 757.
    EXPECT_EQ(screen->subState, Screen::POPUP_NONE);
    ASSERT_TRUE(until([this] { return popupShows(757); }));
    answerPopup(true);

    screen->doButtonShowBuildingInfo(applicant + 2);
    screen->doButtonEntrustMaster();
    answerPopup(true);
    ASSERT_TRUE(until([this] { return guild.ownMember->role == GUILD_MEMBER; }));

    // All three changes were made at the server, so a fresh login has to bring the same guild. The
    // lines after it name the results: one member expelled, one with role 1, and one who is now
    // the master.
    expectSameAfterNewLogin();
    EXPECT_EQ(guild.findMember(applicant), nullptr);
    EXPECT_EQ(guild.findMember(applicant + 1)->role, GUILD_SUB_COMMANDER);
    EXPECT_EQ(guild.master->user->userId, applicant + 2);
}

TEST_F(GuildMain, AQuestionAboutAMemberWhoHasGoneSendsNothing) {
    for (const auto ask : {&Screen::doButtonFireMember, &Screen::doButtonEntrustMaster}) {
        // The guild is built anew in each round, because the notice below takes member 11 out of
        // it.
        pretend(GUILD_MASTER, soldiers(2));
        screen->doButtonShowBuildingInfo(11);
        std::invoke(ask, screen);
        // The member leaves between the question and the answer. The "yes" that follows finds
        // nobody to act on, so it must close the popup without sending or waiting.
        change(106).u64(11).arrive();
        answerPopup(true);
        EXPECT_EQ(screen->subState, Screen::POPUP_NONE);
        EXPECT_FALSE(network->isWaiting());
        EXPECT_EQ(server.order("received"), "");
    }
}

TEST_F(GuildMain, DismissalCallsTheUnitsBack) {
    // Set by hand, since no mission was started. The dismissal must clear it, or the unit would
    // stay away for a guild that no longer exists.
    account->units[0]->onGuildMission = true;
    screen->doButtonOption();
    frames(1);
    tapText("길드 해체");
    answerPopup(true);
    ASSERT_TRUE(reaches(LOBBY_HOME));
    EXPECT_EQ(guild.ownMember, nullptr);
    EXPECT_FALSE(account->units[0]->onGuildMission);
    // The text box for the notice belongs to the options popup, which was open when the guild
    // ended. It must not be left over on the home screen.
    EXPECT_FALSE(graphics->layer->findByTag(BOX_NOTICE));
    expectSameAfterNewLogin();
    EXPECT_EQ(guild.id, 0u);
}

TEST_F(GuildMain, TheListHasThreeOrdersAndFollowsTheGuild) {
    pretend(GUILD_MEMBER, {{.userId = 11}, {.userId = 12}, {.userId = 13}});
    // Each member stands out in one order: 13 leads by contribution, 12 by role, and 11 comes last
    // by login because his time is empty. The three expected lists therefore differ.
    guild.findMember(13)->contribution = 2000;
    guild.findMember(12)->role = GUILD_COMMANDER;
    guild.findMember(11)->lastLogin = {};
    const auto order = [this] {
        play(0.6f);
        return fromTop({"User 11", "User 12", "User 13"});
    };
    screen->doButtonContents(Screen::CONTENT_MEMBERS);
    EXPECT_EQ(order(), "User 13 User 11 User 12");
    tapText("직위순");
    EXPECT_EQ(order(), "User 12 User 11 User 13");
    tapText("접속순");
    EXPECT_EQ(order(), "User 12 User 13 User 11");
    // The list is open when member 12 leaves, and it has to drop him without being opened again.
    change(106).u64(12).arrive();
    EXPECT_EQ(order(), "User 13 User 11");

    tapText("보기");
    EXPECT_EQ(screen->subState, Screen::POPUP_MEMBER);
    // Closing the member leads back to the list and not to the map. The list then starts by
    // contribution again, although it was last sorted by login.
    screen->doButtonHideDetailInfo();
    frames(1);
    EXPECT_EQ(screen->subState, Screen::POPUP_LIST);
    EXPECT_EQ(screen->memberList, Screen::LIST_BY_CONTRIBUTION);
}

TEST_F(GuildMain, ALongListKeepsItsDragsAndItsPlace) {
    std::vector<uint64_t> waiters;
    for (int i = 0; i < 255; ++i) waiters.push_back(1000 + i);
    pretend(GUILD_MASTER, {}, waiters);
    screen->doButtonContents(Screen::CONTENT_MEMBERS);
    screen->setMemberList(Screen::LIST_APPLICANTS);
    // A history notice arrives while the list is open. The list must still take the drag that
    // follows.
    ServerMessage(Message::GuildHistoryNotify).u64(0).text("News").arrive();
    play(0.5f);

    press(300, 600);
    // Six moves of 50 each bring the finger from 600 down to 300, with a frame after each so that
    // the list sees a drag and not a jump.
    for (float y = 550; y > 250; y -= 50) {
        move(300, y);
        frames(1);
    }
    release(300, 300);
    play(1);
    EXPECT_FALSE(label("User 1000"));
    // The last applicant, 1254, disappears at the far end. If the changed list began at its top
    // again, user 1000 would be visible once more.
    change(103).u64(1254).arrive();
    play(0.5f);
    EXPECT_FALSE(label("User 1000"));
}

TEST_F(GuildMain, OptionsGoOneByOneAndOnlyWhenChanged) {
    screen->doButtonOption();
    screen->doButtonUpDown(Screen::LEVEL_DOWN);  // it is at 1
    // One step forward and one back leave the type as it was, and the level cannot go below 1.
    // With nothing changed, confirming only closes the popup and sends no request.
    screen->doButtonUpDown(Screen::TYPE_NEXT);
    screen->doButtonUpDown(Screen::TYPE_PREVIOUS);
    screen->doButtonConfigConfirm();
    frames(1);
    EXPECT_EQ(screen->subState, Screen::POPUP_NONE);
    EXPECT_FALSE(graphics->layer->findByTag(BOX_NOTICE));
    EXPECT_EQ(server.order("received"), "");

    const auto changeAll = [this](const std::string& notice) {
        screen->doButtonOption();
        screen->doButtonUpDown(Screen::TYPE_NEXT);
        // Forty steps are more than it takes from level 1 to the highest, so the limit has to stop
        // at 35.
        for (int i = 0; i < 40; ++i) screen->doButtonUpDown(Screen::LEVEL_UP);
        lobby->screen<LobbyGuildManager>()->noticeText = notice;
        screen->doButtonConfigConfirm();
        screen->doButtonConfigConfirm();  // a second press does nothing
    };
    // Tells the server to refuse request 144. The row must end there: 145 is not sent, the popup
    // stays open, and type and level limit keep their old values.
    server.order("result 144 36");
    changeAll("Refused");
    ASSERT_TRUE(until([this] { return popup->isVisible(); }));
    answerPopup(true);
    EXPECT_EQ(server.order("received"), "143 144");
    EXPECT_EQ(screen->subState, Screen::POPUP_OPTIONS);
    EXPECT_EQ(guild.joinType, 1);
    EXPECT_EQ(guild.joinLevelLimit, 1);

    changeAll("News");
    ASSERT_TRUE(until([this] { return screen->subState == Screen::POPUP_NONE; }));
    // The second attempt starts from the beginning, so 143 and 144 go out again before 145.
    EXPECT_EQ(server.order("received"), "143 144 145");
    expectSameAfterNewLogin();
    EXPECT_EQ(guild.joinType, 0);
    EXPECT_EQ(guild.joinLevelLimit, 35);
    EXPECT_EQ(guild.notice, "News");
}

TEST_F(GuildMain, WhatOthersWriteIsShownAsText) {
    std::string longest;
    for (int i = 0; i < 300; ++i) longest += "뷁";
    // Angle brackets become other characters so that they cannot act as tags, and a line break
    // becomes a space. Percent signs stay as they are. The two bytes after "ab" begin a character
    // of three bytes that never ends, so they are dropped. The longest text is looked for by its
    // first 24 bytes, which are eight whole characters.
    const struct {
        const char* picture;
        std::string written;
        std::string shown;
    } cases[] = {
        {"tags", "<cFF0000>a\nb", "〈cFF0000〉a b"},
        {"formats", "%s%n%d%", "%s%n%d%"},
        {"broken", "ab\xEA\xB0", "ab"},
        {"longest", longest, longest.substr(0, 24)},
    };
    for (const auto& c : cases) {
        const auto expectShown = [&](const std::string& where) {
            play(0.4f);
            EXPECT_TRUE(label(c.shown)) << c.picture << " in " << where;
            savePicture(std::string("guild-") + c.picture + "-" + where);
        };
        pretend(GUILD_MASTER, soldiers(1), {12});
        enter();
        guild.name = c.written;
        expectShown("name");
        // Put back so that the label of the name cannot stand in for the text in the places
        // checked next. The notice is cleared below for the same reason.
        guild.name = "Guild";
        guild.notice = c.written;
        screen->doButtonOption();
        expectShown("options");
        enter();
        expectShown("notice");
        guild.notice.clear();

        ServerMessage(Message::GuildChatNotify).u64(11).u64(0).text(c.written).arrive();
        lobby->doButtonChatOn();
        expectShown("chat");
        enter();

        // One assignment names both the member and the applicant, so the two lists can be checked
        // one after the other.
        guild.findMember(11)->user->name = guild.waiters[0]->user->name = c.written;
        screen->doButtonContents(Screen::CONTENT_MEMBERS);
        expectShown("members");
        screen->setMemberList(Screen::LIST_APPLICANTS);
        expectShown("applicants");
        screen->doButtonShowMember(11);
        expectShown("member");
        screen->doButtonShowMemberDetailInfo();
        expectShown("detail");
        screen->doButtonFireMember();
        // The question goes on after the name, so only its start is compared. It is answered with
        // no, because the notice below still needs member 11.
        EXPECT_TRUE(popup->text().starts_with(c.shown)) << popup->text();
        answerPopup(false);

        change(112).u64(11).u8(1).u32(20).arrive();
        ASSERT_FALSE(lobby->broadcasts.empty());
        EXPECT_TRUE(lobby->broadcasts.back()->text.starts_with(c.shown));
        // Cleared so that back() finds the broadcast of the next case and not this one.
        lobby->resetBroadCastMessage();
    }
}
