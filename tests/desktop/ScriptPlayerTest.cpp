/*
 * Plays short scripts through ScriptPlayer and compares what the game would hear of them. The
 * fixture's listeners write each touch and key into one string, play() puts a bar between frames,
 * and errorOf() gives the message of a script that fails. Scripts and the pictures of failures lie
 * in the writable folder, and each play overwrites demo.txt.
 */
#include "desktop/ScriptPlayer.h"

#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>

#include "desktop/SampleServer.h"
#include "platform/Input.h"
#include "platform/graphics/Label.h"
#include "tests/fixtures/DrawingTest.h"

namespace platform {
namespace {

class Script : public DrawingTest {
protected:
    Script() {
        Input::Instance().addListener(fingers);
        Input::Instance().addListener(keys);
    }
    ~Script() override {
        // Input outlives the fixture, while the callbacks hold a pointer to it, so they have to go
        // before it does.
        Input::Instance().removeListener(fingers);
        Input::Instance().removeListener(keys);
    }

    void write(const std::string& name, const std::string& text) const {
        std::filesystem::create_directories(std::filesystem::path(writable + name).parent_path());
        // The stream is a temporary, so the file is closed and complete when the line ends.
        std::ofstream(writable + name) << text;
    }

    // What the game hears of a script, one frame after the other.
    std::string play(const std::string& text) {
        write("demo.txt", text);
        ScriptPlayer player(writable + "demo.txt", writable, server ? &*server : nullptr);
        events.clear();
        // The first step comes before any frame, and each bar then stands for one frame. A tap
        // gives "down | up | ": the frame after its last step is played too before the player is
        // at its end.
        player.afterFrame();
        while (!player.isAtEnd()) {
            events += "| ";
            endFrame();
            player.afterFrame();
        }
        return events;
    }

    // Its paths begin in the scripts' folder.
    std::string errorOf(const std::string& text) {
        try {
            play(text);
        } catch (const std::runtime_error& error) {
            std::string message = error.what();
            // Cuts out every mention, since an error in a nested script names several files.
            for (size_t at; (at = message.find(writable)) != message.npos;)
                message.erase(at, writable.size());
            return message;
        }
        return {};
    }

    // Empty unless a test calls emplace(); the player then gets no server, and orders to one are
    // errors.
    std::optional<SampleServer> server;

private:
    void note(const std::string& what, const Touches& touches) {
        std::ostringstream event;
        // Finger 0 goes without a number, which keeps the common case short.
        if (touches[0]->id != 0) event << touches[0]->id << ':';
        event << what << ' ' << touches[0]->location.x << ',' << touches[0]->location.y << ' ';
        events += event.str();
    }

    std::string events;
    const TouchListener fingers{
        [this](const Touches& touches) { note("down", touches); },
        [this](const Touches& touches) { note("move", touches); },
        [this](const Touches& touches) { note("up", touches); },
        {},
    };
    const KeyListener keys{
        [this](Key) { events += "press "; },
        [this](Key) { events += "release "; },
    };
};

TEST_F(Script, EachStepOfAFingerOrKeyHasAFrameOfItsOwn) {
    // Scripts count y from the top, the game from the bottom: 720 - 20 = 700.
    EXPECT_EQ(play("tap 10 20"), "down 10,700 | up 10,700 | ");
    // The last number is how many moves lead to the goal: halfway at 20,10, then 40,20. Lifting
    // takes a frame of its own.
    EXPECT_EQ(play("drag 0 720 40 700 2\nkey back"),
              "down 0,0 | move 20,10 | move 40,20 | up 40,20 | press | release | ");
    // Comments and blank lines take no frame, so the two bars are those of the wait.
    EXPECT_EQ(play("# nothing\n\n  wait 2  # frames\n"), "| | ");
}

TEST_F(Script, AHeldFingerStaysWhileOthersTap) {
    // Finger 0 is held, so the first tap gets number 1. Once 0 is lifted, the next tap uses it
    // again.
    EXPECT_EQ(play("press 0 10 720\ntap 50 720\nmove 0 20 720\nlift 0\ntap 60 720"),
              "down 10,0 | 1:down 50,0 | 1:up 50,0 | move 20,0 | up 20,0 | down 60,0 | up 60,0 | ");
}

TEST_F(Script, PlaysOthersFromItsOwnFolder) {
    write("pieces/twice.txt", "play tap.txt\nplay tap.txt");
    write("pieces/tap.txt", "tap 1 720");
    // Both names in twice.txt are looked up in its own folder, pieces. Calling a script takes no
    // frame: two taps make four bars and the wait a fifth.
    EXPECT_EQ(play("play pieces/twice.txt\nwait 1"), "down 1,0 | up 1,0 | down 1,0 | up 1,0 | | ");

    // The path back to demo.txt differs from the one it was started with, yet has to be known as
    // the same file. The message lists the line of each script on the way.
    write("pieces/circle.txt", "wait 1\nplay ../demo.txt");
    EXPECT_EQ(errorOf("play pieces/circle.txt"),
              "demo.txt:1: pieces/circle.txt:2: pieces/../demo.txt plays itself");
    // This path exists but is a folder.
    EXPECT_EQ(errorOf("play pieces"), "demo.txt:1: can't read pieces");
}

TEST_F(Script, FailsWhenTheServerRefusesAnOrder) {
    server.emplace();
    EXPECT_EQ(errorOf("server result 23 19 \"closed today\"  # the login"), "");
    // Only the beginning is compared, as the rest is up to the server.
    EXPECT_TRUE(
        errorOf("server dance").starts_with("demo.txt:1: the sample server answers \"dance\" with error"));
}

TEST_F(Script, LeavesAPictureOfALabelThatWontGo) {
    Label label("fonts/h2gtre.ttf", 35);
    label.setText("Loading");
    director.runningLayer()->attach(label, 1);

    // A text that no label shows counts as gone at once: the only bar is from the wait, and no
    // picture is kept.
    EXPECT_EQ(play("wait 1\ngone \"Saving\" 5"), "| ");
    EXPECT_FALSE(std::filesystem::exists(writable + "demo_failed.png"));
    // Part of a label's text is enough, so "Load" finds "Loading".
    EXPECT_EQ(errorOf("gone \"Load\" 5"), "demo.txt:1: a label still shows \"Load\" (see demo_failed.png)");
    EXPECT_TRUE(std::filesystem::exists(writable + "demo_failed.png"));
}

TEST_F(Script, TapsTheTopmostLabelThatHoldsTheText) {
    Label lower("fonts/h2gtre.ttf", 35);
    Label upper("fonts/h2gtre.ttf", 35);
    lower.setText("Start # again");
    lower.position = {100, 100};
    upper.setText("Start");
    upper.position = {200, 300};
    director.runningLayer()->attach(lower, 1);
    director.runningLayer()->attach(upper, 2);

    // Both labels hold the text, and the one attached at 2 lies above the one at 1. The tap lands
    // on the label's position, which already counts from the bottom.
    EXPECT_EQ(play("wait 1\nsee \"Sta\" 0\ntap \"Start\""), "| down 200,300 | up 200,300 | ");
    // Within quotes, # belongs to the text and doesn't start a comment.
    EXPECT_EQ(play("tap \"# again\""), "down 100,100 | up 100,100 | ");
}

TEST_F(Script, ErrorsNameTheirLine) {
    struct {
        const char* script;
        const char* error;
    } cases[] = {
        {"wait 1\njump 3", "demo.txt:2: no such command, or other values than it takes: jump"},
        {"tap 1 2 3", "demo.txt:1: no such command, or other values than it takes: tap"},
        {"see \"open 5", "demo.txt:1: no such command, or other values than it takes: see"},
        {"wait 1.5", "demo.txt:1: not a number that fits here: 1.5"},
        {"wait -1", "demo.txt:1: not a number that fits here: -1"},
        {"key enter", "demo.txt:1: no such key: enter"},
        {"press 1 5 5\npress 1 6 6", "demo.txt:2: this finger is down already"},
        {"press 1 5 5\nlift 1\nmove 1 6 6", "demo.txt:3: this finger isn't down"},
        {"server close", "demo.txt:1: only the sample server takes orders"},
        {"play demo.txt", "demo.txt:1: demo.txt plays itself"},
        {"play none.txt", "demo.txt:1: can't read none.txt"},
        {"\n\nsee \"Gone\" 3", "demo.txt:3: no label shows \"Gone\" (see demo_failed.png)"},
        {"tap \"Gone\"", "demo.txt:1: no label shows \"Gone\" (see demo_failed.png)"},
        {"end 2", "demo.txt:1: the game goes on (see demo_failed.png)"},
    };
    // Every case gets a new player, and the fingers held belong to the player. So finger 1, left
    // down by one failed case, can be pressed again in the next.
    for (const auto& c : cases) EXPECT_EQ(errorOf(c.script), c.error);
}

}  // namespace
}  // namespace platform
