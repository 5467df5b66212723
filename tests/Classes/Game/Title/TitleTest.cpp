/*
 * Takes the title from the agreement through the sign-in to the nickname, by taps, keys and popups
 * as a player would. Settings, account and server orders lay down the situation, and the title is
 * then started anew. reaches() plays on by itself up to a step, while until() only waits, for
 * tests that must act on what stands in the way.
 */
#include <algorithm>

#include "tests/fixtures/ServerTest.h"

class Title : public ServerTest {
protected:
    // Looked up on each call, because tests start the title again and a reference from before need
    // not be valid any more.
    LobbyTitle& title() { return *lobby->screen<LobbyTitle>(); }
    // Looks at the step before it plays on, so that a step once reached is not played past.
    bool reaches(int step) {
        return until([&] {
            if (title().subState == step) return true;
            playOn();
            return false;
        });
    }
    // A frame runs between press and release, so that the game sees both, and two more let it act
    // on the tap.
    void tap(Vec2 place) {
        press(place.x, place.y);
        frames(1);
        release(place.x, place.y);
        frames(2);
    }
};

TEST_F(Title, NobodyPlaysWithoutHavingAgreed) {
    constexpr Vec2 terms = {400, 248};
    constexpr Vec2 privacy = {400, 320};
    constexpr Vec2 all = {400, 478};
    constexpr Vec2 confirm = {640, 580};
    platform::Settings& settings = platform::Settings::Instance();
    // A tap turns a box over, so {all, terms} leaves the terms open and nothing is agreed. Terms
    // and privacy are enough to go on, with pushes at night OFF. In the last case the second tap
    // on all fills every box again instead of emptying them, so the night is ON.
    struct {
        const char* what;
        std::vector<Vec2> taps;
        bool agreed;
        const char* night;
    } cases[] = {
        {"nothing", {}, false, ""},
        {"terms", {terms}, false, ""},
        {"all but the terms", {all, terms}, false, ""},
        {"what is needed", {terms, privacy}, true, "OFF"},
        {"all once more", {all, terms, all}, true, "ON"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Removed before the title starts again, or the choice of the case before would still
        // hold.
        settings.remove("USER_AGREEMENT");
        settings.remove("PUSH2");
        lobby->release();
        lobby->setState(LOBBY_TITLE, false);
        ASSERT_TRUE(until([&] { return title().state == TITLE_AGREEMENT; }));
        frames(30);
        for (const Vec2 place : c.taps) tap(place);
        tap(confirm);
        EXPECT_EQ(title().state, c.agreed ? TITLE_ROAD : TITLE_AGREEMENT);
        EXPECT_EQ(settings.getBool("USER_AGREEMENT"), c.agreed);
        EXPECT_EQ(settings.getString("PUSH2"), c.night);
    }

    // The player's choice overrules the server's. It goes out once, as 167 in the first list
    // below; at the second start the server has it, and 167 is missing.
    settings.setString("PUSH2", "OFF");
    ASSERT_TRUE(entersGame());
    EXPECT_FALSE(account->pushSwitches[PUSH_NIGHT]) << "whatever the server had";
    EXPECT_TRUE(hears("20 21 23 26 167 118 161 163"));
    startTitle();
    ASSERT_TRUE(entersGame());
    EXPECT_TRUE(hears("20 21 23 26 118 161 163"));
}

TEST_F(Title, NicknamesAreCheckedBeforeTheyAreSent) {
    // Ordered before the start, so that the server no longer knows the player and the title asks
    // for a name.
    server.order("forget");
    startTitle();
    ASSERT_TRUE(reaches(TITLE_NICKNAME));
    const std::string length = "2~8자로 입력해주세요.";
    const std::string letters = "특수 문자는 사용할수 없습니다.";
    // Length counts in units of UTF-16, not in bytes or visible signs: four zombies are 4 × 2 = 8
    // and pass, one more letter makes 9. "Zombie99" has exactly 8, and a single syllable is too
    // short although it takes three bytes.
    struct {
        const char* name;
        std::string refusal;  // empty: it is the server that answers
    } cases[] = {
        {"가", length},        {"가나다라마바사아자", length},
        {"a_b", letters},      {"a b", letters},
        {"a\tb", letters},     {"ab\xff", letters},
        {"가나", ""},          {"Zombie99", ""},
        {"a\f\r", ""},         {"🧟🧟🧟🧟", ""},
        {"🧟🧟🧟🧟a", length},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // The server refuses too, so each name ends in a popup and the title stays at the
        // nickname. A text that is neither of the title's own two shows that the name was sent.
        server.order("result 22 13");
        account->nickname = c.name;
        ASSERT_TRUE(opensPopup());
        const bool isOwnRefusal = popup->text() == length || popup->text() == letters;
        EXPECT_EQ(isOwnRefusal ? popup->text() : "", c.refusal);
        pressPopup();
        ASSERT_EQ(title().subState, TITLE_NICKNAME);
    }
    server.order("normal");
    account->nickname = "Player";
    EXPECT_TRUE(reaches(TITLE_OPENING_STORY));

    // One more check must add no message for a quest that is already marked as announced, so both
    // counts stay equal.
    account->checkUpgrade();
    EXPECT_EQ(std::ranges::count(lobby->questMessages, int{MESSAGE_MAIN_QUEST}, &GAME_MSG::type),
              std::ranges::count(account->mainQuests, true, &MainQuestInfo::announced))
        << "a new player hears of each fulfilled quest once";
}

TEST_F(Title, ARefusedPasswordCanBeCorrected) {
    startTitle();
    ASSERT_TRUE(entersGame());
    // Saved as the password of the last login, which the next start of the title uses.
    account->password = "wrong";
    account->saveID();
    startTitle();
    ASSERT_TRUE(opensPopup());
    pressPopup();
    ASSERT_TRUE(until([&] { return title().subState == TITLE_PASSWORD; }));

    tap({690, 605});
    // Five times, once for each letter of "wrong".
    for (int i = 0; i < 5; ++i) pressKey(platform::Key::Backspace);
    input.done();
    tap({946, 580});
    ASSERT_TRUE(popup->isVisible()) << "an empty password is none";
    frames(30);
    tap({640, 545});  // its button, where the box for the id lies beneath
    frames(30);
    ASSERT_FALSE(popup->isVisible());

    tap({690, 605});
    input.type("secret");
    ASSERT_TRUE(entersGame());
}

TEST_F(Title, ASignInThatNeverAnswersIsGivenUp) {
    platform::Settings::Instance().setInt("LOGIN_TYPE", 77);
    startTitle();
    ASSERT_TRUE(until([&] { return title().subState == TITLE_SIGN_IN; }));
    EXPECT_EQ(account->loginType, LOGIN_NONE) << "nothing that the title knows";

    account->loginType = LOGIN_PLAYGAMES;
    title().loginReady = true;  // before the player's id has come
    network->busy = true;
    playOn();
    // One step of 90 must not count as 90 seconds of waiting. After 58 seconds of frames the
    // sign-in is still awaited, and two seconds later it is given up.
    director.runningLayer()->update(90);  // the machine has slept
    frames(58 * 60);
    EXPECT_EQ(title().subState, TITLE_SIGN_IN);
    EXPECT_TRUE(network->busy);
    frames(2 * 60);
    EXPECT_FALSE(network->busy);
    EXPECT_EQ(account->loginType, LOGIN_NONE);
    EXPECT_TRUE(entersGame()) << "with the buttons that are back";
}

TEST_F(Title, ANoticeIsReadBeforeTheSignInStarts) {
    platform::Settings::Instance().setInt("LOGIN_TYPE", LOGIN_PLAYGAMES);
    // Without a player the sign-in fails, which brings a popup of its own. It has to wait until
    // the notice is closed.
    platform::PlayGames::Instance().player = {};
    startTitle();
    ASSERT_TRUE(until([&] { return title().subState == TITLE_CHECK_DATA; }));
    account->notice = "Closed tonight";
    ASSERT_TRUE(opensPopup());
    frames(60);
    EXPECT_EQ(popup->text(), "Closed tonight");
    pressPopup();
    ASSERT_TRUE(popup->isVisible()) << "nobody can sign in";
    EXPECT_NE(popup->text(), "Closed tonight");
}

// Their delegate is gone with the title.
TEST_F(Title, LeavesNoEditBoxBehind) {
    server.order("forget");
    startTitle();
    ASSERT_TRUE(reaches(TITLE_NICKNAME));
    frames(2);
    constexpr int nicknameBox = 100001;
    // Makes sure that the box was there, or the last check would pass without one.
    ASSERT_TRUE(graphics->layer->findByTag(nicknameBox));
    lobby->release();
    EXPECT_FALSE(graphics->layer->findByTag(nicknameBox));
}
