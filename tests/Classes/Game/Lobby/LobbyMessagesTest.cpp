/*
 * Times the message lines that run over the screens: plain messages, quest messages, broadcasts
 * and event lines. Each test queues its lines and then calls the lobby's draw method frame by
 * frame, telling from the draw order whether anything appeared. A frame lasts 0.01 seconds of the
 * clock but 0.005 of game time, so a measured length shows which of the two a line follows.
 */
#include "Classes/Game/Data/EventInfo.h"
#include "tests/fixtures/AccountTest.h"

// The lines over the screens. The game runs at half its speed here, which some of them don't
// follow.
class LobbyMessagesTest : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        lobby = LobbyManager::Instance();
        loadArt();
    }

    // Going through the loading state and painting eight times brings the art back after a
    // release. The frame times are set last, ready for the measuring.
    void loadArt() {
        lobby->setState(LOBBY_TITLE, false);
        lobby->setState(LOBBY_LOADING, true);
        for (int step = 0; step < 8; ++step) lobby->paint();
        graphics->rawFrameTime = 0.01f;
        graphics->frameTime = 0.005f;
    }

    // Whether anything shows.
    bool draw(void (LobbyManager::*line)()) {
        // A method that draws nothing leaves drawOrder where it was, so the comparison needs no
        // knowledge of the line's content.
        graphics->removeUnusedSprite();
        const int before = graphics->drawOrder;
        (lobby->*line)();
        return graphics->drawOrder > before;
    }
    // How long it shows, or doesn't, in seconds of the clock.
    float secondsOf(bool shows, void (LobbyManager::*line)()) {
        // Frames count as hundredths of a clock second. The limit of 3000 stops a line that never
        // changes, so a result of 30 means that nothing happened.
        int frames = 0;
        while (frames < 3000 && draw(line) == shows) ++frames;
        return static_cast<float>(frames) / 100;
    }

    std::unique_ptr<BROADCAST_MSG> broadcast(int type, const std::string& text) {
        auto line = std::make_unique<BROADCAST_MSG>();
        line->type = type;
        line->text = text;
        return line;
    }

    LobbyManager* lobby = nullptr;
};

TEST_F(LobbyMessagesTest, TheNextMessageComesWhileOneGoes) {
    constexpr auto line = &LobbyManager::drawMessage;
    lobby->setMessage("First", 0);
    lobby->setMessage("Second", 0);
    // After 1.6 seconds the first message has risen 80 and the second hasn't moved. Within the
    // next 40 frames the second sets off while the first is still in the list.
    for (int frame = 0; frame < 160; ++frame) draw(line);
    EXPECT_EQ(lobby->messages[0]->rise, 80);
    EXPECT_EQ(lobby->messages[1]->rise, 0);
    for (int frame = 0; frame < 40; ++frame) draw(line);
    EXPECT_GT(lobby->messages[1]->rise, 0);
    EXPECT_NEAR(secondsOf(true, line), 2, 0.1f);
    EXPECT_TRUE(lobby->messages.empty());
}

TEST_F(LobbyMessagesTest, AFulfilledQuestWaitsForItsArt) {
    constexpr auto line = &LobbyManager::drawQuestMessage;
    lobby->setQuestMessage("Quest", MESSAGE_MAIN_QUEST);
    // Without its art the message draws nothing but stays queued, and it appears after the reload.
    lobby->release();
    EXPECT_FALSE(draw(line));
    loadArt();
    for (int frame = 0; frame < 1000 && lobby->questMessages[0]->phase == 0; ++frame) draw(line);
    graphics->frameTime = 0;  // it goes on while the game stands still
    EXPECT_NEAR(secondsOf(true, line), 1.75f, 0.05f);
    EXPECT_TRUE(lobby->questMessages.empty());
}

TEST_F(LobbyMessagesTest, ABroadcastComesAgain) {
    constexpr auto line = &LobbyManager::drawBroadCasttMessage;
    auto message = broadcast(1, "Text");
    message->repeat = true;
    message->repeatsLeft = 2;
    message->interval = 3;
    lobby->setBroadCastMessage(std::move(message));
    // Two repeats make three showings. The interval of 3 is measured as 6 because this pause
    // follows game time, which runs at half speed.
    for (const float pause : {0.0f, 6.0f, 6.0f}) {
        EXPECT_NEAR(secondsOf(false, line), pause, 0.05f);
        EXPECT_NEAR(secondsOf(true, line), 5.67f, 0.05f);
    }
    EXPECT_TRUE(lobby->broadcasts.empty());
}

TEST_F(LobbyMessagesTest, ANoticeWaitsForItsTime) {
    constexpr auto line = &LobbyManager::drawBroadCasttMessage;
    auto notice = broadcast(BROADCAST_NOTICE, "At one");
    notice->start = app::FTAddHour(app::FTGetNow(), 1);
    notice->repeat = true;
    notice->repeatsLeft = 1;
    notice->interval = 3;
    lobby->setBroadCastMessage(std::move(notice));
    lobby->setBroadCastMessage(broadcast(1, "Behind it"));
    // The full 30 seconds pass without a line, so the waiting notice also holds back the broadcast
    // queued behind it.
    EXPECT_EQ(secondsOf(false, line), 30);

    setTime(13, 0, 1);
    EXPECT_LT(secondsOf(false, line), 0.05f);
    EXPECT_GT(secondsOf(true, line), 5);
    // Here the interval of 3 takes 3 seconds of the clock, unlike the pause of an ordinary
    // broadcast.
    EXPECT_NEAR(secondsOf(false, line), 3, 0.05f);
    EXPECT_GT(secondsOf(true, line), 5);
    ASSERT_EQ(lobby->broadcasts.size(), 1u);
    EXPECT_EQ(lobby->broadcasts[0]->text, "Behind it");
}

TEST_F(LobbyMessagesTest, TheEventsTakeTurns) {
    constexpr auto line = &LobbyManager::drawEventStageIncExpIncGold;
    EventInfo gold;
    EventInfo exp;
    gold.active = 1;
    exp.active = 2;
    lobby->setEventIncGold(&gold);
    lobby->setEventIncExp(&exp);
    EXPECT_FALSE(draw(line)) << "experience only follows gold";

    gold.active = 2;
    lobby->eventLineTimer = 0;
    // Each round of 1205 frames lasts just over 12 seconds of the clock, and the phase has changed
    // by its end. Something must be drawn on every frame, even at the change.
    for (const int phase : {1, 0, 1}) {
        for (int frame = 0; frame < 1205; ++frame) EXPECT_TRUE(draw(line));
        EXPECT_EQ(lobby->eventLinePhase, phase);
    }
    exp.active = 1;
    EXPECT_TRUE(draw(line)) << "gold goes on alone";
    // The gold event is still active, so the line can stop only because the lobby has let go of
    // its records.
    lobby->forgetRecords();
    EXPECT_FALSE(draw(line));
}
