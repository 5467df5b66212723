/*
 * Walks the command line once from left to right, fills an Options with what it finds and then
 * settles what depends on more than one option: contradictions first, default folders after them.
 * The order of the options therefore doesn't matter, and a repeated one replaces its earlier
 * value. A bad word ends the reading with an exception, so no half-filled Options gets out.
 */
#include "desktop/Options.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string_view>
#include <system_error>

#include "desktop/ReadNumber.h"

// ./run prints the same file, without building anything.
const char* const Options::usage =
#include "desktop/Usage.inc"
    ;

namespace {

std::string folder(std::string path) {
    if (!path.ends_with('/')) path += '/';
    return path;
}

std::string defaultData() {
    // A variable that is set but empty counts as unset.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return folder(data) + "harrowline2/";
    const char* home = std::getenv("HOME");
    return folder(home ? home : ".") + ".local/share/harrowline2/";
}

Options::Address readAddress(std::string_view text) {
    const size_t colon = text.find(':');
    Options::Address address{std::string(text.substr(0, colon))};
    if (address.host.empty()) throw std::runtime_error("--server needs HOST[:PORT]");
    // Without a colon the whole text is the host and the port keeps its default. With one a port
    // must follow: "host:" is refused, and so is "host:70000", which doesn't fit 16 bits.
    if (colon != text.npos) address.port = readNumber<uint16_t>(text.substr(colon + 1), 1);
    return address;
}

}  // namespace

Options Options::read(int count, const char* const* arguments) {
    Options options;
    int next = 1;
    const auto value = [&]() -> std::string {
        // By now next has passed the option's own name, so the word before it is what the message
        // quotes.
        if (next == count) throw std::runtime_error(std::string(arguments[next - 1]) + " needs a value");
        return arguments[next++];
    };

    while (next < count) {
        const std::string_view name = arguments[next++];
        if (name == "--help") {
            options.help = true;
        } else if (name == "--headless") {
            options.headless = true;
        } else if (name == "--advanced") {
            options.advanced = true;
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
            // "1280x720" has its cross at 4: the width stands before it, the height after.
            options.width = readNumber(std::string_view(size).substr(0, cross), 1);
            options.height = readNumber(std::string_view(size).substr(cross + 1), 1);
        } else if (name == "--data") {
            options.data = folder(value());
        } else if (name == "--package") {
            options.package = folder(value());
        } else if (name == "--server") {
            options.server = readAddress(value());
        } else if (name == "--join") {
            options.join = folder(value());
        } else {
            throw std::runtime_error("unknown option " + std::string(name) + " (--help lists them)");
        }
    }

    if (options.advanced && (options.server || !options.join.empty()))
        throw std::runtime_error("--advanced needs a sample server of its own");
    if (options.server && !options.join.empty())
        throw std::runtime_error("--server and --join name two servers");
    if (options.data.empty()) options.data = defaultData();
    std::error_code missing;
    // Compared once the default is in place. Without --join the path is empty, and the error code
    // turns that into false instead of an exception.
    if (std::filesystem::equivalent(options.join, options.data, missing))
        throw std::runtime_error("--join needs a --data of its own");
    if (options.shots.empty()) options.shots = options.data;
    return options;
}
