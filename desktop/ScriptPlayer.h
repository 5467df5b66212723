#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "desktop/ScriptReader.h"

// Plays the game as a person would, by a file with one command a line. Whatever goes
// wrong is thrown as std::runtime_error that names the file and the line and, once the
// game runs, a picture of where it stood.
class ScriptPlayer {
public:
    // Pictures go to the folder, which ends in "/". The server is null when the game
    // plays against another than the sample's.
    ScriptPlayer(const std::filesystem::path& script, const std::string& shotFolder, SampleServer* server);

    // To be called after each frame.
    void afterFrame();

    bool isAtEnd() const { return next == commands.size(); }

    // Fails with this reason unless the script is at its end.
    void stopEarly(const std::string& reason) const;

private:
    [[noreturn]] void fail(const std::string& reason) const;

    std::vector<ScriptReader::Command> commands;
    std::string failurePicture;
    size_t next = 0;
    int frame = 0;  // since the next command's first
};
