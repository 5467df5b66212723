/*
 * Drives the lobby against a running server and judges it by what is drawn. The fixture joins a
 * guild and enters its main screen. A test then changes the lobby, runs frames so that the scene
 * is drawn again, and searches the running layer for labels, web views or skeletons. Without a
 * frame in between, a check would still see the old picture. Chat lines mostly arrive as messages
 * built in the test; one is typed and makes the whole trip through the server.
 */
#include <string>
#include <utility>
#include <vector>

#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "platform/graphics/Label.h"
#include "platform/widgets/Skeleton.h"
#include "platform/widgets/WebView.h"
#include "tests/fixtures/ServerMessage.h"
#include "tests/fixtures/ServerTest.h"

// What lobby screens share: the top bar, the guild's chat panel, pages of the web, the speaker's face.
class LobbyPanelsTest : public ServerTest {
protected:
    using GameTest::frames;  // these are drawn

    void SetUp() override {
        ServerTest::SetUp();
        enterHome();
        network->SendJoinGuildRequest(openGuild);
        // Waits for both: the membership has to be there, since the next line writes to it, and
        // the request has to be over before the test sends its own.
        ASSERT_TRUE(until([this] { return guild().ownMember && !network->busy; }));
        guild().ownMember->presenceDone = true;  // or a popup would cover the chat
        lobby->makeScreen<LobbyGuildManager>();
        lobby->makeScreen<LobbyGuildMain>();
        lobby->setState(LOBBY_GUILD_MAIN, false);
        frames(1);
    }

    static GuildInfo& guild() { return UserDataManager::Instance()->guild; }

    // Of this kind, from the lowest to the topmost.
    template <class Node>
    std::vector<const Node*> drawn() const {
        // Keeps the order of drawnNodes, so index 0 is the lowest node and a type that isn't drawn
        // gives an empty vector.
        std::vector<const Node*> found;
        for (const platform::Node* node : director.runningLayer()->drawnNodes()) {
            if (const auto* wanted = dynamic_cast<const Node*>(node)) found.push_back(wanted);
        }
        return found;
    }
    // Their heights from the top; -1 for a text that doesn't show.
    float heightOf(const std::string& text) const {
        // Node positions count upwards from the bottom of a screen 720 high, so the subtraction
        // makes a smaller result mean higher up. The text must match the whole label, and the
        // lowest node wins if several show it.
        for (const auto* label : drawn<platform::Label>()) {
            if (label->text() == text) return 720 - label->position.y;
        }
        return -1;
    }

    // Takes y from the top, unlike node positions. Press and release get a frame each, so the game
    // meets them one after the other.
    void tap(float x, float y) {
        press(x, y);
        frames(1);
        release(x, y);
        frames(1);
    }
    void openChat() {
        tap(1253, 360);
        frames(60);
    }
    static void say(uint64_t user, const std::string& text) {
        ServerMessage(Message::GuildChatNotify).u64(user).u64(0).text(text).arrive();
    }
    static constexpr uint64_t openGuild = 1;  // lets everybody in

    bool hasChatBox() const { return graphics->layer->findByTag(BOX_CHAT) != nullptr; }
};

TEST_F(LobbyPanelsTest, TheTopBarCountsDownToTheNextStamina) {
    account->set(ACCOUNT_STAMINA, 0);
    // Below a minute the seconds stand alone; 307 is 5 * 60 + 7 and shows both parts with two
    // digits.
    for (const auto& [seconds, text] : {std::pair{42, "42초"}, std::pair{307, "05분 07초"}}) {
        account->set(ACCOUNT_STAMINA_SECONDS, seconds);
        account->setRemainTime(TIMER_STAMINA);
        frames(1);
        EXPECT_GT(heightOf(text), 0) << text;
    }
}

TEST_F(LobbyPanelsTest, HeroesFightForCoinsAndTheShopDealsInGold) {
    // The two amounts differ in their digits, so the label that is found tells which currency the
    // bar shows.
    account->set(ACCOUNT_GOLD, 1'111'111);
    account->set(ACCOUNT_BATTLE_COIN, 2'222'222);
    lobby->setState(LOBBY_HERO_BATTLE, true);
    frames(1);
    EXPECT_GT(heightOf("2,222,222"), 0);
    lobby->doShowShop();
    frames(1);
    EXPECT_GT(heightOf("1,111,111"), 0);
}

TEST_F(LobbyPanelsTest, TheNewestLineOfTheChatIsOnTop) {
    openChat();
    const uint64_t first = guild().members[1]->user->userId;
    const uint64_t second = guild().members[2]->user->userId;
    say(first, "안녕하세요");
    // The brackets of a message come out as 〈 and 〉, so a color tag, whether broken as here or
    // complete as below, is shown as plain text.
    say(second, "반갑습니다 <c12");
    // No member has the id 99, so this line must not show.
    say(99, "Nobody here knows me");
    ServerMessage(Message::GuildHistoryNotify).u64(0).text("User 3 has joined").arrive();
    say(first, "<cFF8040>보스전 5분 전!</c> 모두 모이세요");
    frames(60);
    const float greeting = heightOf("안녕하세요");
    const float answer = heightOf("반갑습니다 〈c12");
    EXPECT_GT(heightOf("〈cFF8040〉보스전 5분 전!〈/c〉 모두 모이세요"), 0);
    EXPECT_GT(answer, 0);
    // Less height means nearer to the top: the answer came after the greeting and the history
    // entry after both.
    EXPECT_LT(answer, greeting);
    EXPECT_LT(heightOf("User 3 has joined"), answer);
    EXPECT_EQ(heightOf("Nobody here knows me"), -1);

    // On other screens it waits, since drags may move a list of theirs.
    lobby->setState(LOBBY_GUILD_SEARCH, false);
    say(first, "Later");
    // The record of "Later" is stored at once while the list stays one item behind. std::ssize
    // keeps the comparison signed.
    EXPECT_EQ(lobby->scroll.itemCount, std::ssize(guild().records) - 1);
}

TEST_F(LobbyPanelsTest, ALineIsTypedAndSent) {
    openChat();
    // Until something is typed, chatText holds the prompt; sending then must leave it as it is.
    const std::string prompt = lobby->chatText;
    lobby->doButtonChatSend();
    EXPECT_EQ(lobby->chatText, prompt);

    const platform::Node* const box = graphics->layer->findByTag(BOX_CHAT);
    ASSERT_NE(box, nullptr);
    // The position of the box counts from the bottom and tap counts from the top, hence the
    // conversion.
    tap(box->position.x, 720 - box->position.y);
    input.type("Hello");
    frames(2);
    // Within the lowest 120 of 720, so this is the text in the box and not a line of the list.
    EXPECT_GT(heightOf("Hello"), 600);
    input.done();
    lobby->doButtonChatSend();
    EXPECT_EQ(lobby->chatText, " ");
    // The record appears when the server has sent the line back, which takes an unknown number of
    // frames.
    EXPECT_TRUE(until([&] { return guild().records.back().text == "Hello"; }));
    frames(30);
    EXPECT_GT(heightOf("Hello"), 0);  // it comes back as the newest line

    lobby->setState(LOBBY_GUILD_SEARCH, false);
    EXPECT_FALSE(hasChatBox());
}

TEST_F(LobbyPanelsTest, APageGivesWayToTheNextAndToPopups) {
    lobby->WebViewOpen("http://127.0.0.1/terms", 400, 300);
    lobby->WebViewOpen("http://127.0.0.1/notice");
    frames(1);
    ASSERT_EQ(drawn<platform::WebView>().size(), 1u);
    EXPECT_EQ(drawn<platform::WebView>()[0]->address(), "http://127.0.0.1/notice");

    popup->setPopup(PopupKind::Message, PopupButtons::One, "Popup");
    frames(1);
    EXPECT_TRUE(drawn<platform::WebView>().empty());
    lobby->WebViewClose();
    // Closing once more covers the call without an open page.
    lobby->WebViewClose();
}

TEST_F(LobbyPanelsTest, TheFaceShowsOnlyOnScreensThatDrawIt) {
    const auto face = [this] {
        const auto faces = drawn<platform::Skeleton>();
        // No skeleton gives -1, which the last check uses to tell that no face is drawn.
        return faces.empty() ? -1 : faces[0]->position.x;
    };
    lobby->setState(LOBBY_GUILD_SEARCH, false);
    // The face needs time to slide in before it rests near 230; after FACE_LEAVE ten frames are
    // enough to see it move left.
    frames(120);
    EXPECT_NEAR(face(), 230, 1);
    lobby->setFaceScene(LobbyManager::FACE_LEAVE);
    frames(10);
    EXPECT_LT(face(), 200);
    lobby->setState(LOBBY_GUILD_MAIN, false);
    frames(1);
    EXPECT_EQ(face(), -1);
}
