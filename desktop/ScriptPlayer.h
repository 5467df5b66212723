#pragma once

#include <functional>
#include <istream>
#include <string>
#include <vector>

// Plays the game as a person would, by a file with one command a line (Options
// lists them). Whatever goes wrong is thrown as std::runtime_error that names the
// file and the line.
class ScriptPlayer {
public:
    // Pictures go to the folder, which ends in "/".
    ScriptPlayer(std::string fileName, std::istream& script, std::string shotFolder);

    // To be called after each frame is drawn and before it is shown.
    void afterFrame();

    bool isAtEnd() const { return next == commands.size(); }

    // Fails with this reason unless the script is at its end.
    void stopEarly(const std::string& reason) const;

private:
    // One look at the game between two frames, with the number of frames since the
    // command's first. True when the next command may follow at once.
    using Action = std::function<bool(int frame)>;

    struct Command {
        int line;
        Action action;
    };

    [[noreturn]] void fail(const Command& command, const std::string& reason) const;
    Action read(const std::vector<std::string>& words) const;

    std::string fileName;
    std::string shotFolder;
    std::vector<Command> commands;
    size_t next = 0;
    int frame = 0;
};
