#include "desktop/ScriptPlayer.h"

#include <algorithm>
#include <iomanip>
#include <ranges>
#include <sstream>
#include <stdexcept>

#include "desktop/ReadNumber.h"
#include "platform/Director.h"
#include "platform/Input.h"
#include "platform/graphics/Label.h"

using namespace platform;

namespace {

Vec2 position(const std::string& x, const std::string& y) {
    return {readNumber<float>(x), readNumber<float>(y)};
}

// Scripts count y downward, fingers and nodes upward.
Vec2 turnedOver(Vec2 point) { return {point.x, Director::Instance().visibleSize().height - point.y}; }

Key keyNamed(const std::string& name) {
    static const std::pair<const char*, Key> keys[] = {
        {"back", Key::Back}, {"backspace", Key::Backspace},
        {"left", Key::Left}, {"right", Key::Right},
        {"q", Key::Q},       {"w", Key::W},
        {"e", Key::E},       {"r", Key::R},
        {"t", Key::T},       {"1", Key::Digit1},
        {"2", Key::Digit2},  {"3", Key::Digit3},
    };
    const auto* key =
        std::ranges::find(keys, name, [](const auto& entry) { return std::string_view(entry.first); });
    if (key == std::end(keys)) throw std::runtime_error("no such key: " + name);
    return key->second;
}

const Label* findLabel(const std::string& text) {
    const Layer* layer = Director::Instance().runningLayer();
    if (!layer) return nullptr;
    for (const Node* node : layer->drawnNodes() | std::views::reverse) {
        const auto* label = dynamic_cast<const Label*>(node);
        if (label && label->text().find(text) != std::string::npos) return label;
    }
    return nullptr;
}

const Label& labelShowing(const std::string& text) {
    const Label* label = findLabel(text);
    if (!label) throw std::runtime_error("no label shows \"" + text + "\"");
    return *label;
}

// A finger that goes down, takes this many frames for its way and goes up. The game
// sees each step in a frame of its own.
bool slide(Vec2 from, Vec2 to, int duration, int frame) {
    Input& input = Input::Instance();
    if (frame == 0) {
        input.press(0, from);
    } else if (frame <= duration) {
        input.move(0, from + (to - from) * (static_cast<float>(frame) / static_cast<float>(duration)));
    } else if (frame == duration + 1) {
        input.release(0, to);
    }
    return frame > duration + 1;
}

std::vector<std::string> wordsOf(const std::string& line) {
    std::istringstream rest(line);
    std::vector<std::string> words;
    std::string word;
    while ((rest >> std::ws).peek() != '#' && rest >> std::quoted(word)) words.push_back(word);
    return words;
}

}  // namespace

ScriptPlayer::ScriptPlayer(std::string fileName, std::istream& script, std::string shotFolder)
    : fileName(std::move(fileName)), shotFolder(std::move(shotFolder)) {
    std::string text;
    for (int line = 1; std::getline(script, text); ++line) {
        const std::vector<std::string> words = wordsOf(text);
        if (words.empty()) continue;
        commands.push_back({line, {}});
        try {
            commands.back().action = read(words);
        } catch (const std::runtime_error& error) {
            fail(commands.back(), error.what());
        }
    }
}

void ScriptPlayer::afterFrame() {
    while (!isAtEnd()) {
        const Command& command = commands[next];
        try {
            if (!command.action(frame++)) return;
        } catch (const std::runtime_error& error) {
            fail(command, error.what());
        }
        ++next;
        frame = 0;
    }
}

void ScriptPlayer::stopEarly(const std::string& reason) const {
    if (!isAtEnd()) fail(commands[next], reason);
}

void ScriptPlayer::fail(const Command& command, const std::string& reason) const {
    throw std::runtime_error(fileName + ":" + std::to_string(command.line) + ": " + reason);
}

ScriptPlayer::Action ScriptPlayer::read(const std::vector<std::string>& words) const {
    const std::string& name = words[0];
    const size_t count = words.size() - 1;

    if (name == "wait" && count == 1) {
        return [duration = readNumber<int>(words[1])](int frame) { return frame >= duration; };
    }
    if (name == "see" && count == 2) {
        return [text = words[1], limit = readNumber<int>(words[2])](int frame) {
            if (frame < limit) return findLabel(text) != nullptr;
            labelShowing(text);
            return true;
        };
    }
    if (name == "tap" && count == 1) {
        return [text = words[1], middle = Vec2{}](int frame) mutable {
            if (frame == 0) middle = labelShowing(text).position;
            return slide(middle, middle, 0, frame);
        };
    }
    if (name == "tap" && count == 2) {
        return [point = position(words[1], words[2])](int frame) {
            return slide(turnedOver(point), turnedOver(point), 0, frame);
        };
    }
    if (name == "drag" && count == 5) {
        return [from = position(words[1], words[2]), to = position(words[3], words[4]),
                duration = readNumber<int>(words[5])](int frame) {
            return slide(turnedOver(from), turnedOver(to), duration, frame);
        };
    }
    if (name == "key" && count == 1) {
        return [key = keyNamed(words[1])](int frame) {
            if (frame == 0) Input::Instance().keyPress(key);
            if (frame == 1) Input::Instance().keyRelease(key);
            return frame > 1;
        };
    }
    if (name == "type" && count == 1) {
        return [text = words[1]](int frame) {
            if (frame > 0) return true;
            Input::Instance().type(text);
            Input::Instance().done();
            return false;
        };
    }
    if (name == "shot" && count == 1) {
        return [path = shotFolder + words[1] + ".png"](int) {
            if (!Director::Instance().savePicture(path)) throw std::runtime_error("can't write " + path);
            return true;
        };
    }
    if (name == "end" && count == 1) {
        return [limit = readNumber<int>(words[1])](int frame) {
            if (Director::Instance().hasEnded()) return true;
            if (frame >= limit) throw std::runtime_error("the game goes on");
            return false;
        };
    }
    throw std::runtime_error("no such command, or other values than it takes: " + name);
}
