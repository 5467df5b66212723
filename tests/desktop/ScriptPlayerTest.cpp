#include "desktop/ScriptPlayer.h"

#include <memory>
#include <sstream>

#include "platform/Input.h"
#include "platform/graphics/Label.h"
#include "tests/fixtures/DrawingTest.h"

namespace platform {
namespace {

class Script : public DrawingTest {
protected:
    Script() {
        Input::Instance().addListener(TouchListener{
            [this](const Touches& touches) { note("down", touches); },
            [this](const Touches& touches) { note("move", touches); },
            [this](const Touches& touches) { note("up", touches); },
            {},
        });
        Input::Instance().addListener(KeyListener{
            [this](Key) { events += "press "; },
            [this](Key) { events += "release "; },
        });
    }

    // What the game hears of a script, one frame after the other.
    std::string play(const std::string& text) {
        std::istringstream lines(text);
        ScriptPlayer player("demo.txt", lines, writable);
        events.clear();
        player.afterFrame();
        while (!player.isAtEnd()) {
            events += "| ";
            endFrame();
            player.afterFrame();
        }
        return events;
    }

    std::string errorOf(const std::string& text) {
        try {
            play(text);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return {};
    }

private:
    void note(const std::string& what, const Touches& touches) {
        std::ostringstream event;
        event << what << ' ' << touches[0]->location.x << ',' << touches[0]->location.y << ' ';
        events += event.str();
    }

    std::string events;
};

TEST_F(Script, EachStepOfAFingerOrKeyHasAFrameOfItsOwn) {
    EXPECT_EQ(play("tap 10 20"), "down 10,700 | up 10,700 | ");
    EXPECT_EQ(play("drag 0 720 40 700 2\nkey back"),
              "down 0,0 | move 20,10 | move 40,20 | up 40,20 | press | release | ");
    EXPECT_EQ(play("# nothing\n\n  wait 2  # frames\n"), "| | ");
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

    EXPECT_EQ(play("wait 1\nsee \"Sta\" 0\ntap \"Start\""), "| down 200,300 | up 200,300 | ");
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
        {"\n\nsee \"Gone\" 3", "demo.txt:3: no label shows \"Gone\""},
        {"tap \"Gone\"", "demo.txt:1: no label shows \"Gone\""},
        {"end 2", "demo.txt:1: the game goes on"},
    };
    for (const auto& c : cases) EXPECT_EQ(errorOf(c.script), c.error);
}

}  // namespace
}  // namespace platform
