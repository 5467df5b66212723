#pragma once

#include <cstdint>
#include <optional>
#include <string>

// What the command line asks of a run. Folders end in "/".
struct Options {
    struct Address {
        std::string host;
        uint16_t port = 14000;
    };

    bool help = false;
    bool headless = false;
    bool advanced = false;
    std::optional<int> frames;
    std::string script;
    std::string shots;
    std::optional<uint32_t> seed;
    int width = 1280;
    int height = 720;
    std::string data;
    std::string package = CONTENT_FOLDER;
    std::optional<Address> server;  // the login server, unless it is the sample's
    std::string join;               // the data folder of a game whose server it is instead

    static const char* const usage;

    // Throws std::runtime_error for anything that it doesn't know.
    static Options read(int count, const char* const* arguments);
};
