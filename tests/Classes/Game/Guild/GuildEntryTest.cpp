/*
 * Plays the screen on which a player looks for a guild, applies to one or founds one. Tests open
 * the page they need, press keys or call the screen's handlers, and wait until the network has
 * settled before they read popups, labels and the account. Many steps depend on the time between a
 * request and its reply: the page, the popup or the typed name may have changed by then. Joining
 * or founding ends the screen, and its edit boxes and lists must go with it.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "engine/text/KSUtil.h"
#include "tests/fixtures/ScreenTest.h"

// The screen for players without a guild. Of the server's twelve guilds the first is open to
// all, the second approves who applies, and the third never answers.
class GuildEntry : public ScreenTest {
protected:
    enum Guild : uint64_t { OPEN = 1, APPROVING = 2, SILENT = 3 };

    void SetUp() override {
        ScreenTest::SetUp();
        // A fatal failure inside logIn() would only leave logIn(); the wrapper ends the set-up as
        // well.
        ASSERT_NO_FATAL_FAILURE(logIn(LOBBY_GUILD_SEARCH));
        screen = lobby->screen<LobbyGuildManager>();
    }

    // Waits for the network on both sides of the page's opening, since requests may go out at
    // either time. Clearing the received messages last leaves only those that the test itself
    // causes.
    void open(LobbyGuildManager::State page) {
        screen->doButtonSignUp(page == LobbyGuildManager::CREATION);
        ASSERT_TRUE(settles());
        play(1.2f);
        ASSERT_TRUE(settles());
        ASSERT_EQ(screen->state, page);
        server.order("received");
    }
    void pressAndWait(const std::string& caption) {
        play(0.5f);  // a list slides in
        tapText(caption);
        ASSERT_TRUE(settles());
        frames(1);
    }
    // Waits for the popup, as it may depend on a reply, and closes it so that the next step can
    // reach the screen. The text is added to tell which other message came instead.
    void expectMessage(int text) {
        ASSERT_TRUE(until([&] { return popupShows(text); })) << text << ": " << popup->text();
        answerPopup(true);
    }

    // Gives null when no such box is open, which tests use to see that it is gone.
    platform::EditBox* box(int tag) const {
        return static_cast<platform::EditBox*>(graphics->layer->findByTag(tag));
    }
    void write(int tag, const std::string& text) {
        ASSERT_TRUE(box(tag));
        // Setting the text does not tell the screen, so the end of the typing is reported by hand.
        box(tag)->setText(text);
        screen->editBoxReturn(*box(tag));
    }

    LobbyGuildManager* screen = nullptr;
};

TEST_F(GuildEntry, TheGreetingIsTypedInWholeLetters) {
    screen->init();
    const std::string greeting = graphics->getStrData(830);
    for (int frame = 1; frame <= 12; ++frame) {
        frames(1);
        // Three bytes are one Korean letter in UTF-8. Two letters are added per frame, so after
        // frame 5 there are ten, and no letter may be cut inside its bytes.
        const platform::Label* const typed = label(greeting.substr(0, 3));
        ASSERT_TRUE(typed);
        EXPECT_EQ(KSUtil::strLength(typed->text()), 2 * frame);
    }
}

TEST_F(GuildEntry, TheLastPageIsFoundByAskingForTheNext) {
    open(LobbyGuildManager::LISTS);
    // Ten of the twelve guilds fill the first page, which leaves two for the second.
    EXPECT_EQ(screen->guilds.size(), 10u);
    EXPECT_FALSE(label("이전"));

    server.order("close-after 132");  // a lost reply says nothing about the pages
    pressAndWait("다음");
    answerPopup(true);
    frames(1);
    EXPECT_FALSE(label("이전"));

    pressAndWait("다음");
    EXPECT_EQ(screen->scroll.itemCount, 2);
    EXPECT_TRUE(label("새벽 원정대"));  // still selected
    // Nothing follows the second page. Only this answer tells the screen so, and from then on the
    // key for the next page is gone.
    pressAndWait("다음");
    answerPopup(true);
    frames(1);
    EXPECT_FALSE(label("다음"));

    // A refused step back must leave the screen on the second page, where the key for the previous
    // one remains.
    server.order("result 132 30");
    pressAndWait("이전");
    answerPopup(true);
    frames(1);
    EXPECT_TRUE(label("이전"));

    // A page opened again starts from the beginning and has forgotten where the lists end.
    screen->doBackMain();
    open(LobbyGuildManager::LISTS);
    EXPECT_FALSE(label("이전"));
    EXPECT_TRUE(label("다음"));
}

TEST_F(GuildEntry, AnApplicationWaitsUntilItIsCancelledOrApproved) {
    open(LobbyGuildManager::LISTS);
    screen->doButtonGuildJoin(SILENT);
    expectMessage(747);
    ASSERT_TRUE(settles());
    screen->setSignUpInTap(LobbyGuildManager::TAB_APPLICATIONS, false);
    pressAndWait("취소");
    expectMessage(769);
    ASSERT_TRUE(settles());
    EXPECT_FALSE(screen->isWaitGuild(SILENT));

    screen->setSignUpInTap(LobbyGuildManager::TAB_SEARCH, false);
    screen->doButtonGuildJoin(APPROVING);
    // Asks whether to cancel the other application while the reply to this one is still on its
    // way.
    screen->doButtonJoinCancelPopup(SILENT);  // the reply takes its place
    ASSERT_TRUE(settles());
    ASSERT_TRUE(popupShows(747));
    popup->doButton0();
    expectMessage(746);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
    EXPECT_EQ(account->guild.id, APPROVING);
    // The approval closes the screen, so its box and its list must be gone.
    EXPECT_FALSE(box(BOX_SEARCH));
    EXPECT_TRUE(screen->guilds.empty());
}

TEST_F(GuildEntry, AnApprovalBeneathAnotherPageIsToldOnceThatIsClosed) {
    network->SendJoinGuildRequest(APPROVING);
    ASSERT_TRUE(settles());
    lobby->doShowOption(0);
    network->SendGuildWaiterInfoRequest();
    // The account joins at once, but the message has to wait for the options to close.
    ASSERT_TRUE(until([this] { return account->guild.id == APPROVING; }));
    play(0.5f);
    EXPECT_FALSE(popup->isVisible());

    lobby->closeOverlay();
    expectMessage(746);
    EXPECT_EQ(lobby->state, LOBBY_HOME);
}

TEST_F(GuildEntry, NothingIsJoinedOrFoundedForADayAfterAChange) {
    // A change of guild just now. Both ways into a guild are turned down with the same text and
    // time, without asking the server.
    account->timers[TIMER_GUILD_ACTION] = app::FTGetNow();
    const std::string message = graphics->getStrData(775) + "\n(" +
                                app::FTDateTimeToStr(account->timers[TIMER_GUILD_ACTION], false) + ")";
    screen->doButtonGuildJoin(OPEN);
    EXPECT_EQ(popup->text(), message);
    answerPopup(true);
    screen->doButtonCampCreate();
    EXPECT_EQ(popup->text(), message);
    EXPECT_FALSE(network->isWaiting());
}

TEST_F(GuildEntry, AGuildIsFoundedWithAnEmblemAndACheckedName) {
    open(LobbyGuildManager::CREATION);
    // Tries to found the guild and expects to be told what is missing: 743 as long as the emblem
    // lacks a part, then 737 until the name is checked.
    const auto create = [this](int refusal) {
        screen->doButtonCampCreate();
        expectMessage(refusal);
    };
    const auto check = [this](const std::string& name, int answer) {
        write(BOX_NAME, name);
        screen->doButtonDuplicateName();
        expectMessage(answer);
    };
    screen->doButtonDuplicateName();  // of the prompt
    EXPECT_FALSE(network->isWaiting());

    pressAndWait("Edge 3");
    create(743);
    pressAndWait("상징");
    pressAndWait("Simbol 6");
    create(737);
    // A name that is taken does not count as checked, and a free one no longer does once the text
    // changes.
    check("새벽 원정대", 738);
    create(737);
    check("Free", 739);
    write(BOX_NAME, "Changed");
    create(737);

    // The reply is about the name that was sent. As the text has changed since, it must not
    // approve the new one.
    screen->doButtonDuplicateName();
    write(BOX_NAME, "Changed before the reply");
    expectMessage(739);
    create(737);

    const int gold = account->get(ACCOUNT_GOLD);
    check("Mine", 739);
    pressAndWait("창설하기");
    EXPECT_EQ(lobby->state, LOBBY_GUILD_MAIN);
    EXPECT_FALSE(box(BOX_NAME));
    EXPECT_EQ(account->guild.name, "Mine");
    // The captions count from 1 and the account from 0, so "Edge 3" is 2 and "Simbol 6" is 5.
    EXPECT_EQ(account->guild.edge, 2);
    EXPECT_EQ(account->guild.symbol, 5);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold - 100'000);
    expectSameAfterNewLogin();
}

TEST_F(GuildEntry, WhatWasTypedCanBeEditedWhenItsPageOpensAgain) {
    open(LobbyGuildManager::CREATION);
    EXPECT_EQ(box(BOX_NAME)->text(), "");
    write(BOX_NAME, "Pioneers");
    // Closing the page removes the box, so the screen itself has to keep the text and put it into
    // the next one.
    screen->doBackMain();
    open(LobbyGuildManager::CREATION);
    EXPECT_EQ(box(BOX_NAME)->text(), "Pioneers");

    screen->doBackMain();
    open(LobbyGuildManager::LISTS);
    screen->setSignUpInTap(LobbyGuildManager::TAB_SEARCH, false);
    EXPECT_EQ(box(BOX_SEARCH)->text(), "");
    write(BOX_SEARCH, "Wolves");
    screen->setSignUpInTap(LobbyGuildManager::TAB_GUILDS, false);
    screen->setSignUpInTap(LobbyGuildManager::TAB_SEARCH, false);
    EXPECT_EQ(box(BOX_SEARCH)->text(), "Wolves");
}

TEST_F(GuildEntry, ABoxHidesBeneathPopupsAndGoesWithItsScreen) {
    open(LobbyGuildManager::CREATION);
    const auto isShown = [this] {
        // The box follows popups and overlays only when a frame is drawn.
        frames(1);
        return box(BOX_NAME)->isVisible();
    };
    PopupManager::tell(743);
    EXPECT_FALSE(isShown());
    answerPopup(true);
    EXPECT_TRUE(isShown());
    lobby->doShowMail();
    EXPECT_FALSE(isShown());
    ASSERT_TRUE(settles());
    lobby->closeOverlay();
    EXPECT_TRUE(isShown());

    network->doActionDisconnect();  // the connection is lost for good
    EXPECT_EQ(lobby->state, LOBBY_TITLE);
    EXPECT_FALSE(box(BOX_NAME));
}

TEST_F(GuildEntry, NamesAreShownAsTheyAreWritten) {
    std::string longest;
    // Sixteen letters of three bytes each, 48 bytes: the limit counts letters, not bytes.
    for (int i = 0; i < 16; ++i) longest += "뷁";
    // Angle brackets become similar signs so that a name cannot act as markup, percent signs stay
    // as they are, and a line break becomes a space. Two bytes of a three-byte letter give a
    // single question mark. Only a name beyond sixteen letters is cut.
    const struct {
        std::string name;
        std::string shown;
    } cases[] = {
        {"<cFF0000>Red</c>", "〈cFF0000〉Red〈/c〉"},
        {"%s%n%d 100%", "%s%n%d 100%"},
        {"Two\nlines", "Two lines"},
        {"Cut\xEA\xB0", "Cut?"},
        {longest, longest},
        {longest + std::string(30'000, 'x'), longest + "..."},
    };
    open(LobbyGuildManager::LISTS);
    lobby->questMessages.clear();  // they would lie over the picture
    for (const auto& c : cases) {
        screen->guilds[0]->name = c.name;
        screen->doButtonCampListSelect(0);
        frames(1);
        EXPECT_TRUE(label("Lv.1  " + c.shown)) << c.shown;
    }
    savePicture("guild-longest-name");
}

// The bar of a mission would jump after its start otherwise.
TEST_F(GuildEntry, TheServerCountsAUnitsPowerAsTheGameDoes) {
    screen->doButtonGuildJoin(OPEN);
    expectMessage(746);
    EXPECT_EQ(lobby->state, LOBBY_GUILD_MAIN);
    ASSERT_TRUE(settles());

    int sent = 0;
    for (const auto& unit : account->units) {
        // Leaves out units that would bring the sum up to the experience for the next level, so
        // that progress stays the plain sum of powers.
        if (!unit->get(PLAYER_OWNED) || sent + unit->getPower() >= account->guild.get(GUILD_NEXT_EXP))
            continue;
        network->SendGuildMissionStartRequest(1, {unit->uid});
        const GuildMissionInfo& mission = *account->guild.findMission(1);
        // Waits for any rise and compares afterwards, so a different power on the server shows as
        // a wrong number and not as a timeout.
        ASSERT_TRUE(until([&] { return mission.get(GUILD_MISSION_PROGRESS) > sent; }));
        sent += unit->getPower();
        ASSERT_EQ(mission.get(GUILD_MISSION_PROGRESS), sent) << unit->get(PLAYER_ID);
    }
    // Without this the test would pass even if every unit had been skipped.
    EXPECT_GT(sent, 0);
}
