/*
 * Reads a script line by line, splits each line into words and turns them into actions that run
 * later, when the reader is gone. A "play" line is expanded on the spot by reading the other file
 * into the same list, so repeats and nesting are resolved before the game starts. Meanwhile the
 * reader tracks which fingers will be down at each point of the list; that lets it refuse an
 * impossible press or lift and pick a free finger for a tap.
 */
#include "desktop/ScriptReader.h"

#include <algorithm>
#include <fstream>
#include <iomanip>
#include <sstream>
#include <stdexcept>

#include "desktop/ReadNumber.h"
#include "desktop/SampleServer.h"

using platform::Key;
namespace fs = std::filesystem;

namespace {

std::vector<std::string> wordsOf(const std::string& line) {
    std::istringstream rest(line);
    // A quoted word may hold spaces, and "#" starts a comment where a word could begin: tap "Play
    // now" # go gives the two words tap and Play now.
    std::vector<std::string> words;
    std::string word;
    while ((rest >> std::ws).peek() != '#' && rest >> std::quoted(word)) words.push_back(word);
    return words;
}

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

// However the two are spelt.
bool isSameFile(const fs::path& one, const fs::path& other) {
    // A file that doesn't exist compares as different, so it is reported later as unreadable
    // rather than thrown from here.
    std::error_code missing;
    return fs::equivalent(one, other, missing);
}

int readTimes(const std::vector<std::string>& play, const std::string& place) {
    try {
        return play.size() > 2 ? readNumber<int>(play[2]) : 1;
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(place + error.what());
    }
}

}  // namespace

std::vector<ScriptReader::Command> ScriptReader::read(const fs::path& script, std::string shotFolder,
                                                      SampleServer* server) {
    ScriptReader reader(std::move(shotFolder), server);
    reader.readFile(script, "");
    return std::move(reader.commands);
}

void ScriptReader::readFile(const fs::path& script, const std::string& playedFrom) {
    // Compares with the scripts still being read, not with those finished: playing one file twice
    // in a row is fine, a circle isn't.
    if (std::ranges::any_of(openScripts, [&](const fs::path& open) { return isSameFile(open, script); }))
        throw std::runtime_error(playedFrom + script.string() + " plays itself");

    openScripts.push_back(script);
    std::ifstream file(script);
    std::string text;
    for (int line = 1; std::getline(file, text); ++line) {
        const std::vector<std::string> words = wordsOf(text);
        if (words.empty()) continue;

        const std::string place = playedFrom + script.string() + ":" + std::to_string(line) + ": ";
        if (words[0] == "play" && (words.size() == 2 || words.size() == 3)) {
            // Outside the try below, because errors from the other file carry this place already.
            // Each round reads the file anew, with the fingers as the last round left them.
            for (int times = readTimes(words, place); times > 0; --times)
                readFile(script.parent_path() / words[1], place);
            continue;
        }
        try {
            // The values are views into words, which end with this line of the script, so actions
            // keep copies.
            commands.push_back({place, readAction(words[0], Words(words).subspan(1))});
        } catch (const std::runtime_error& error) {
            throw std::runtime_error(place + error.what());
        }
    }
    // A file that didn't open, or broke off, leaves the loop without reaching its end.
    if (!file.eof()) throw std::runtime_error(playedFrom + "can't read " + script.string());
    openScripts.pop_back();
}

ScriptAction ScriptReader::readAction(const std::string& name, Words values) {
    const auto is = [&](const char* command, size_t count) {
        return name == command && values.size() == count;
    };
    // Negative numbers are refused here and in points, as readNumber's least is 0 by default.
    const auto number = [&](size_t at) { return readNumber<int>(values[at]); };
    const auto point = [&](size_t at) {
        return Vec2{readNumber<float>(values[at]), readNumber<float>(values[at + 1])};
    };

    if (is("wait", 1)) return ScriptActions::wait(number(0));
    if (is("see", 2)) return ScriptActions::see(values[0], number(1));
    if (is("gone", 2)) return ScriptActions::gone(values[0], number(1));
    if (is("end", 1)) return ScriptActions::end(number(0));
    if (is("tap", 1)) return ScriptActions::tapLabel(freeFinger(), values[0]);
    if (is("tap", 2)) return ScriptActions::drag(freeFinger(), point(0), point(0), 0);
    if (is("drag", 5)) return ScriptActions::drag(freeFinger(), point(0), point(2), number(4));
    if (is("press", 3)) return press(number(0), point(1));
    if (is("move", 3)) return move(number(0), point(1));
    if (is("lift", 1)) return lift(number(0));
    if (is("key", 1)) return ScriptActions::key(keyNamed(values[0]));
    if (is("dismiss", 2)) return ScriptActions::dismiss(values[0], number(1));
    if (is("follow", 1)) return ScriptActions::follow(freeFinger(), number(0));
    if (is("type", 1)) return ScriptActions::type(values[0]);
    if (is("shot", 1)) return ScriptActions::shot(shotFolder + values[0] + ".png");
    if (name == "server" && !values.empty()) return readOrder(values);
    throw std::runtime_error("no such command, or other values than it takes: " + name);
}

ScriptAction ScriptReader::readOrder(Words order) const {
    if (!server) throw std::runtime_error("only the sample server takes orders");

    std::string line = order.front();
    for (const std::string& word : order.subspan(1)) line += ' ' + word;
    // Copies the server's pointer rather than this, since the reader is gone when the order is
    // sent; the server has to outlive the list.
    return [server = server, line](int) {
        server->order(line);
        return true;
    };
}

// ---- Fingers that stay down ----

ScriptAction ScriptReader::press(int finger, Vec2 point) {
    if (!heldFingers.emplace(finger, point).second) throw std::runtime_error("this finger is down already");
    return ScriptActions::press(finger, point);
}

ScriptAction ScriptReader::move(int finger, Vec2 point) {
    placeOf(finger) = point;
    return ScriptActions::move(finger, point);
}

ScriptAction ScriptReader::lift(int finger) {
    // A copy, because erasing ends what placeOf refers to. The script gives no point for a lift:
    // the finger goes up where it was last.
    const Vec2 point = placeOf(finger);
    heldFingers.erase(finger);
    return ScriptActions::lift(finger, point);
}

Vec2& ScriptReader::placeOf(int finger) {
    const auto held = heldFingers.find(finger);
    if (held == heldFingers.end()) throw std::runtime_error("this finger isn't down");
    return held->second;
}

int ScriptReader::freeFinger() const {
    // While a script holds finger 0, a tap takes 1. That finger isn't entered as held, since it is
    // up again before the next command.
    int finger = 0;
    while (heldFingers.contains(finger)) ++finger;
    return finger;
}
