#include "desktop/Options.h"

#include <cstdlib>
#include <stdexcept>
#include <string_view>

#include "desktop/ReadNumber.h"

const char* const Options::usage = R"(Plays the game.

  --headless      without a display, as fast as it goes, the same in each run
  --frames N      stop after N frames
  --script FILE   play by the commands of a file, then stop
  --shots DIR     where the script's pictures go (default: the data folder)
  --seed N        start the game's chance from this number
  --size WxH      pixels of the window (default 1280x720)
  --data DIR      settings and downloaded files; an empty folder is a first start
                  (default $XDG_DATA_HOME/harrowline2 or ~/.local/share/harrowline2)
  --package DIR   another app package than the sample's

A script has one command a line. TEXT is a part of a label that shows, positions
count design units from the top left, # starts a comment.

  wait FRAMES               see "TEXT" FRAMES (fails when it doesn't show by then)
  tap X Y                   tap "TEXT"
  drag X1 Y1 X2 Y2 FRAMES   key back|backspace|left|right|q|w|e|r|t|1|2|3
  type "TEXT"               shot NAME
  end FRAMES (fails when the game hasn't ended itself by then)
)";

namespace {

std::string folder(std::string path) {
    if (!path.ends_with('/')) path += '/';
    return path;
}

std::string defaultData() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return folder(data) + "harrowline2/";
    const char* home = std::getenv("HOME");
    return folder(home ? home : ".") + ".local/share/harrowline2/";
}

}  // namespace

Options Options::read(int count, const char* const* arguments) {
    Options options;
    int next = 1;
    const auto value = [&]() -> std::string {
        if (next == count) throw std::runtime_error(std::string(arguments[next - 1]) + " needs a value");
        return arguments[next++];
    };

    while (next < count) {
        const std::string_view name = arguments[next++];
        if (name == "--help") {
            options.help = true;
        } else if (name == "--headless") {
            options.headless = true;
        } else if (name == "--frames") {
            options.frames = readNumber(value(), 1);
        } else if (name == "--script") {
            options.script = value();
        } else if (name == "--shots") {
            options.shots = folder(value());
        } else if (name == "--seed") {
            options.seed = readNumber<uint32_t>(value());
        } else if (name == "--size") {
            const std::string size = value();
            const size_t cross = size.find('x');
            if (cross == std::string::npos) throw std::runtime_error("--size needs WIDTHxHEIGHT");
            options.width = readNumber(std::string_view(size).substr(0, cross), 1);
            options.height = readNumber(std::string_view(size).substr(cross + 1), 1);
        } else if (name == "--data") {
            options.data = folder(value());
        } else if (name == "--package") {
            options.package = folder(value());
        } else {
            throw std::runtime_error("unknown option " + std::string(name) + " (--help lists them)");
        }
    }

    if (options.data.empty()) options.data = defaultData();
    if (options.shots.empty()) options.shots = options.data;
    return options;
}
