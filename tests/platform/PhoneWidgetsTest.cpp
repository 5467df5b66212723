/*
 * Feeds keys, presses, time steps and network answers to phone widgets and services and checks
 * what they report. Edit boxes get their text either straight from Input or as SDL events through
 * the view's readEvents, where the order of composing and finished text decides the result. Film
 * and skeleton tests step or draw the running layer. Web and screenshot answers arrive through
 * GameThread::runWaiting, so a test hears nothing until it calls that.
 */
#include <SDL.h>
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "platform/GameThread.h"
#include "platform/graphics/ScreenCapture.h"
#include "platform/services/HttpClient.h"
#include "platform/widgets/EditBox.h"
#include "platform/widgets/Skeleton.h"
#include "platform/widgets/VideoPlayer.h"
#include "tests/fixtures/DrawingTest.h"

namespace platform {
namespace {

class PhoneWidgets : public DrawingTest {
protected:
    // The layer takes over the widget, so the reference is good only while the layer keeps it. The
    // cast is right because the same object went in.
    template <typename Widget>
    Widget& add(std::unique_ptr<Widget> widget) {
        return static_cast<Widget&>(*director.runningLayer()->add(std::move(widget)));
    }
};

// Collects the reports in one string, so a single comparison checks their order and number. It
// also changes the box from inside its reports, and layer must be set before a return is reported.
struct Listener : EditBoxDelegate {
    void editBoxEditingDidBegin(EditBox& box) override {
        heard += "began ";
        box.setText("");
    }
    void editBoxTextChanged(EditBox&, const std::string& text) override { heard += text + " "; }
    void editBoxEditingDidEnd(EditBox&) override { heard += "ended "; }
    void editBoxReturn(EditBox& box) override {
        heard += "return ";
        layer->remove(&box);
    }

    Layer* layer = nullptr;
    std::string heard;
};

TEST_F(PhoneWidgets, AnEditBoxReportsEachStepAndMayBeRemovedFromItsReport) {
    Listener listener;
    listener.layer = director.runningLayer();
    EditBox& box = add(std::make_unique<EditBox>(Size{300, 50}, "MagentaSquare.png", 30));
    box.position = {640, 200};
    box.maxLength = 3;
    box.delegate = &listener;
    box.setText("old");

    Input& input = Input::Instance();
    // The box is 300 wide around x = 640 and reaches from 490 to 790, so 791 misses it and 789
    // hits it; 224 lies just inside its upper edge at 225.
    input.press(0, {791, 200});  // beside it
    input.press(1, {789, 224});
    input.press(2, {640, 200});  // has the keyboard already
    // maxLength counts letters, not bytes: 좀비z fits and the last z is dropped. Clearing "old" in
    // the begin report causes no text report, since setText stays silent.
    input.type("좀비zz");
    input.keyPress(Key::Backspace);
    input.keyPress(Key::Backspace);
    EXPECT_EQ(box.text(), "좀");
    input.press(5, {791, 200});
    EXPECT_EQ(listener.heard, "began 좀비z 좀비 좀 ended return ");

    // Removed, but not yet destroyed.
    input.press(3, {640, 200});
    input.type("x");
    endFrame();
    input.press(4, {640, 200});
    EXPECT_EQ(listener.heard, "began 좀비z 좀비 좀 ended return ");
}

// The zeroed event leaves a null behind the copied text, provided the text is shorter than SDL's
// array. A press keeps the coordinates 0, 0, which lie outside the boxes used here, and therefore
// ends an edit.
void push(uint32_t type, const std::string& text = "") {
    SDL_Event event{};
    event.type = type;
    if (type == SDL_KEYDOWN) event.key.keysym.sym = SDLK_RETURN;
    if (type == SDL_MOUSEBUTTONDOWN) event.button.button = SDL_BUTTON_LEFT;
    if (type == SDL_TEXTEDITING) text.copy(event.edit.text, text.size());
    if (type == SDL_TEXTINPUT) text.copy(event.text.text, text.size());
    SDL_PushEvent(&event);
}

// Some input methods hand in what they compose when it ends, some drop it.
TEST_F(PhoneWidgets, WhatEndsAnEditWaitsForTheLastSyllable) {
    EditBox& box = add(std::make_unique<EditBox>(Size{300, 50}, "MagentaSquare.png", 30));
    box.position = {640, 200};
    const Input& input = Input::Instance();
    View& window = *director.view();

    for (const uint32_t end : {SDL_MOUSEBUTTONDOWN, SDL_FINGERDOWN, SDL_KEYDOWN}) {
        for (const std::string syllable : {"요", ""}) {
            box.setText("");
            Input::Instance().press(4, box.position);
            window.readEvents();
            EXPECT_TRUE(SDL_IsTextInputActive());

            // A syllable is still being composed when the ending event comes, and more text
            // follows in the same read. The keyboard must stay open over both reads, or that later
            // text would be lost.
            push(SDL_TEXTEDITING, "이");
            push(end);
            push(SDL_TEXTINPUT, "아");  // of a long frame
            push(SDL_TEXTEDITING, "요");
            window.readEvents();
            window.readEvents();
            EXPECT_TRUE(input.isKeyboardOpen()) << end;

            // The empty composition closes the syllable, which is then handed in or dropped. For a
            // dropped one no text follows, so the loop gives the edit twelve reads to end.
            push(SDL_TEXTEDITING);
            if (!syllable.empty()) push(SDL_TEXTINPUT, syllable);
            for (int frame = 0; frame < 12; ++frame) window.readEvents();
            EXPECT_EQ(box.text(), "아" + syllable) << end;
            EXPECT_FALSE(input.isKeyboardOpen()) << end;
            EXPECT_FALSE(SDL_IsTextInputActive()) << "letters are the game's keys now";
        }
    }
}

// The input method lets such a key through before it hands in the syllable that the key has ended.
TEST_F(PhoneWidgets, BlanksAndMarksStandBehindTheirSyllable) {
    EditBox& box = add(std::make_unique<EditBox>(Size{300, 50}, "MagentaSquare.png", 30));
    box.position = {640, 200};
    Input::Instance().press(4, box.position);
    View& window = *director.view();
    window.readEvents();

    // The mark and the blank arrive before 요 but must land behind it. With isLate a read falls in
    // between, so the order has to hold across two reads. ㅂ is still being composed and is not yet
    // text.
    for (const bool isLate : {false, true}) {
        box.setText("");
        push(SDL_TEXTEDITING, "요");
        window.readEvents();
        push(SDL_TEXTINPUT, "!");
        push(SDL_TEXTINPUT, " ");
        push(SDL_TEXTEDITING);
        if (isLate) window.readEvents();
        push(SDL_TEXTINPUT, "요");
        push(SDL_TEXTEDITING, "ㅂ");
        window.readEvents();
        EXPECT_EQ(box.text(), "요! ") << isLate;
    }

    // The syllable was taken back.
    push(SDL_TEXTINPUT, "1");
    push(SDL_TEXTEDITING);
    for (int frame = 0; frame < 12; ++frame) window.readEvents();
    EXPECT_EQ(box.text(), "요! 1");
}

TEST_F(PhoneWidgets, BackspaceTakesTheRestOfALetterThatLacksItsStart) {
    EditBox& box = add(std::make_unique<EditBox>(Size{300, 50}, "MagentaSquare.png", 30));
    box.position = {640, 200};
    // Two UTF-8 continuation bytes without their lead byte; one Backspace must take both.
    box.setText("\x84\x80");
    Input::Instance().press(0, {640, 200});
    Input::Instance().keyPress(Key::Backspace);
    EXPECT_EQ(box.text(), "");
}

TEST_F(PhoneWidgets, AFilmCompletesOnceAfterItsLastStart) {
    int completed = 0;
    VideoPlayer& player = add(std::make_unique<VideoPlayer>("res/missing.mp4"));
    player.listener = [&](VideoPlayer::Event event) {
        if (event == VideoPlayer::Event::Paused) return player.resume();
        ++completed;
        player.stop();
        director.runningLayer()->remove(&player);
    };

    player.play();
    endFrame();
    for (int x = 500; x < 780; ++x) ASSERT_EQ(pixel(x, 360), (Color3B{0, 0, 0})) << "it shows nothing";

    director.runningLayer()->update(0.9f);
    player.play();
    // Counted from the second play, 0.5 seconds have run before the pause, not 0.9 + 0.5 = 1.4.
    // The long step after the pause must not complete the film either.
    director.runningLayer()->update(0.5f);
    player.pause();
    director.runningLayer()->update(5);  // resumes
    EXPECT_EQ(completed, 0);
    director.runningLayer()->update(0.6f);
    director.runningLayer()->update(5);
    EXPECT_EQ(completed, 1);
}

TEST_F(PhoneWidgets, ASkeletonShowsItsAtlasPictureOrNothing) {
    writeDownload("face00.atlas", bytesOf("\r\nface.png\r\nsize: 1280,720\r\n"));
    ASSERT_TRUE(director.savePicture(writable + "asset/face.png"));
    EXPECT_EQ(Skeleton(writable + "asset/face00", 1).contentSize, (Size{1280, 720}));

    // A box for the whole figure: 400 wide, standing on the point where it is placed.
    writeDownload("face00.json",
                  bytesOf(R"({"skeleton": {"x": -200, "y": 0, "width": 400, "height": 900}})"));
    // The anchor puts the figure's origin on the node's position: 200 of 400 points lie to its
    // left, giving 0.5, and nothing lies below, giving 0.
    const Skeleton standing(writable + "asset/face00", 1);
    EXPECT_EQ(standing.contentSize, (Size{400, 900}));
    EXPECT_EQ(standing.anchor, (Vec2{0.5f, 0}));

    // Several pictures in turn, one below the other.
    writeDownload("face00.json", bytesOf(R"({"skeleton": {"pictures": 3, "seconds": 14}})"));
    EXPECT_EQ(Skeleton(writable + "asset/face00", 1).contentSize, (Size{1280, 240}));

    // Damaged, it counts as missing.
    writeDownload("face00.json", bytesOf(R"({"skeleton": [1]})"));
    EXPECT_EQ(Skeleton(writable + "asset/face00", 1).contentSize, (Size{1280, 720}));

    Skeleton& missing = add(std::make_unique<Skeleton>(writable + "asset/face01", 1));
    endFrame();
    EXPECT_EQ(missing.contentSize, Size{});
}

// Answers one request with the given bytes.
class WebServer {
public:
    // Port 0 lets the system pick a free port, which getsockname reads back for url. The socket
    // listens before the thread starts, so a client may connect before accept is reached.
    explicit WebServer(std::string answer) : listener(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t length = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), length);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
        listen(listener, 1);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/face.png";
        worker = std::thread([this, answer = std::move(answer)] {
            const int connection = accept(listener, nullptr, nullptr);
            char request[4096];
            EXPECT_GT(recv(connection, request, sizeof request, 0), 0);
            EXPECT_GT(send(connection, answer.data(), answer.size(), 0), 0);
            // The answers state no content length, so closing the connection is what ends the body
            // for the client.
            close(connection);
        });
    }
    // Joining waits for the one request, so a server that nobody asks would block here.
    ~WebServer() {
        worker.join();
        close(listener);
    }

    std::string url;

private:
    int listener;
    std::thread worker;
};

TEST(HttpClient, IsAnsweredOnceInALaterFrame) {
    const auto answerOf = [](const std::string& url) {
        std::string heard;
        HttpClient::get(url, [&heard](bool success, const ByteBuffer& body) {
            heard += (success ? "ok:" : "failed:") + std::string(body.begin(), body.end());
        });
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        EXPECT_EQ(heard, "");
        for (int frame = 0; frame < 1000 && heard.empty(); ++frame) {
            GameThread::runWaiting();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return heard;
    };

    // The temporary server lives until the whole statement ends, so it is still there while
    // answerOf waits for the callback.
    EXPECT_EQ(answerOf(WebServer("HTTP/1.0 200 OK\r\n\r\npicture").url), "ok:picture");
    EXPECT_EQ(answerOf(WebServer("HTTP/1.0 200 OK\r\n\r\n").url), "ok:");
    EXPECT_EQ(answerOf(WebServer("HTTP/1.0 404 Gone\r\n\r\nsorry").url), "failed:");
    EXPECT_EQ(answerOf("http://127.0.0.1:1/"), "failed:");
    EXPECT_EQ(answerOf("file:///etc/hostname"), "failed:");
}

TEST_F(PhoneWidgets, AScreenPictureIsAnsweredWhenItIsWritten) {
    std::vector<std::string> answers;
    const auto keep = [&](const std::string& path) { answers.push_back(path); };
    captureScreen("captured_image.png", keep);
    captureScreen("no/such/folder.png", keep);
    EXPECT_TRUE(answers.empty());

    // Two rounds, because a task handed in during one round runs in the next.
    GameThread::runWaiting();
    GameThread::runWaiting();
    EXPECT_EQ(answers, (std::vector<std::string>{writable + "captured_image.png", ""}));
    EXPECT_TRUE(Files::fileExists(writable + "captured_image.png"));
}

}  // namespace
}  // namespace platform
