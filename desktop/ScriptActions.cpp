/*
 * Builds the closures that a script player calls once a frame with a rising frame number, starting
 * at 0. Each looks at the running game or feeds Input, and says whether it is finished; what it
 * must remember between calls it keeps as captured state. Taps, drags and key strokes are spread
 * over several calls, one event in each, and finish a look after the last, which gives the game a
 * frame to take it in.
 */
#include "desktop/ScriptActions.h"

#include <optional>
#include <ranges>
#include <stdexcept>
#include <utility>

#include "Classes/Game/Dialogue/DialogueManager.h"
#include "platform/Director.h"
#include "platform/graphics/Label.h"

using namespace platform;

namespace {

constexpr int longestDismissal = 600;  // frames

// Scripts count y downward, fingers and nodes upward.
Vec2 turnedOver(Vec2 point) { return {point.x, Director::Instance().visibleSize().height - point.y}; }

// A battle's HUD leaves the screen before the result comes, but is still drawn.
bool isOnScreen(const Label& label) {
    const Size screen = Director::Instance().visibleSize();
    return label.position.x >= 0 && label.position.x <= screen.width && label.position.y >= 0 &&
           label.position.y <= screen.height;
}

const Label* findLabel(const std::string& text) {
    const Layer* layer = Director::Instance().runningLayer();
    if (!layer) return nullptr;
    // Backwards, so that of several matches the last in the list is found. Part of a label's text
    // is enough.
    for (const Node* node : layer->drawnNodes() | std::views::reverse) {
        const auto* label = dynamic_cast<const Label*>(node);
        if (label && isOnScreen(*label) && label->text().find(text) != std::string::npos) return label;
    }
    return nullptr;
}

std::string noLabel(const std::string& text) { return "no label shows \"" + text + "\""; }

ScriptAction await(std::function<bool()> condition, int limit, std::string complaint) {
    return [=](int frame) {
        // Tested before the limit, so a condition that comes true in the limit's own frame still
        // counts. A limit of 0 allows one look.
        if (condition()) return true;
        if (frame >= limit) throw std::runtime_error(complaint);
        return false;
    };
}

// Does this and lets a frame go by.
ScriptAction step(std::function<void(Input&)> deed) {
    return [=](int frame) {
        if (frame == 0) deed(Input::Instance());
        return frame > 0;
    };
}

// A finger that goes down, takes this many frames for its way and goes up.
bool slide(int finger, Vec2 from, Vec2 to, int duration, int frame) {
    // With a duration of 10 the finger goes down in frame 0, is halfway in 5, arrives in 10 and
    // goes up in 11; 12 says true. With 0 it goes down and up in frames 0 and 1, and the division
    // is not reached.
    Input& input = Input::Instance();
    if (frame == 0) {
        input.press(finger, from);
    } else if (frame <= duration) {
        input.move(finger, from + (to - from) * (static_cast<float>(frame) / static_cast<float>(duration)));
    } else if (frame == duration + 1) {
        input.release(finger, to);
    }
    return frame > duration + 1;
}

}  // namespace

namespace ScriptActions {

ScriptAction see(std::string text, int limit) {
    return await([=] { return findLabel(text) != nullptr; }, limit, noLabel(text));
}

ScriptAction gone(std::string text, int limit) {
    return await([=] { return findLabel(text) == nullptr; }, limit, "a label still shows \"" + text + "\"");
}

ScriptAction end(int limit) {
    return await([] { return Director::Instance().hasEnded(); }, limit, "the game goes on");
}

ScriptAction wait(int frames) {
    return [=](int frame) { return frame >= frames; };
}

ScriptAction shot(std::string path) {
    return [=](int) {
        if (!Director::Instance().savePicture(path)) throw std::runtime_error("can't write " + path);
        return true;
    };
}

ScriptAction press(int finger, Vec2 point) {
    return step([=](Input& input) { input.press(finger, turnedOver(point)); });
}

ScriptAction move(int finger, Vec2 point) {
    return step([=](Input& input) { input.move(finger, turnedOver(point)); });
}

ScriptAction lift(int finger, Vec2 point) {
    return step([=](Input& input) { input.release(finger, turnedOver(point)); });
}

ScriptAction drag(int finger, Vec2 from, Vec2 to, int frames) {
    return [=](int frame) { return slide(finger, turnedOver(from), turnedOver(to), frames, frame); };
}

ScriptAction tapLabel(int finger, std::string text) {
    return [=, middle = Vec2{}](int frame) mutable {
        if (frame == 0) {
            const Label* label = findLabel(text);
            if (!label) throw std::runtime_error(noLabel(text));
            // Kept from the first look, so the finger goes up where it went down even if the label
            // moves or vanishes. Label positions count y upward already and aren't turned over.
            middle = label->position;
        }
        return slide(finger, middle, middle, 0, frame);
    };
}

ScriptAction key(Key key) {
    return [=](int frame) {
        if (frame == 0) Input::Instance().keyPress(key);
        if (frame == 1) Input::Instance().keyRelease(key);
        return frame > 1;
    };
}

ScriptAction dismiss(std::string text, int calmFrames) {
    // lastSeen starts at 0, so a text that doesn't show at all is also waited for, calmFrames
    // long.
    return [=, lastSeen = 0, pressed = false](int frame) mutable {
        constexpr int framesPerPress = 6;  // the next popup has opened by then
        const bool shows = findLabel(text) != nullptr;
        if (shows) lastSeen = frame;
        if (lastSeen > longestDismissal) throw std::runtime_error("a label still shows \"" + text + "\"");

        // Lets go of the last frame's press before a new one is considered. While the text shows,
        // Back goes down in frames 5, 11, 17 and up in 6, 12, 18.
        if (std::exchange(pressed, false)) Input::Instance().keyRelease(Key::Back);
        pressed = shows && frame % framesPerPress == framesPerPress - 1;
        if (pressed) Input::Instance().keyPress(Key::Back);
        return !shows && frame - lastSeen >= calmFrames;
    };
}

ScriptAction follow(int finger, int limit) {
    return [=, row = std::optional<int>(), place = Vec2{}, tapFrame = 0](int frame) mutable {
        constexpr int framesPerTap = 6;
        const DialogueManager& dialogue = *DialogueManager::Instance();
        if (tapFrame == 0) {
            // Judged between taps, by the row that the last tap was meant for; before the first
            // tap there is none.
            if (row && !dialogue.isTutorialAt(dialogue.getDialogueId(), *row)) return true;
            if (frame >= limit)
                throw std::runtime_error(row ? "the tutorial doesn't go on" : "no hand points");
            if (!dialogue.targetRect() && !dialogue.isStepComplete()) return false;
            row = dialogue.getStep();
        }
        // A frame later, when the hand has been drawn.
        if (tapFrame == 1) place = turnedOver(dialogue.highlightPos);
        if (tapFrame >= 1) slide(finger, place, place, 0, tapFrame - 1);
        // Six frames a round: look in 0, finger down in 1, up in 2, then three for the game to
        // react.
        tapFrame = (tapFrame + 1) % framesPerTap;
        return false;
    };
}

ScriptAction type(std::string text) {
    return step([=](Input& input) {
        input.type(text);
        input.done();
    });
}

}  // namespace ScriptActions
