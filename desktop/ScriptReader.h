#pragma once

#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "desktop/ScriptActions.h"

class SampleServer;

// Turns a script, with all those that it plays, into one list of commands (Usage.inc
// describes them). What can be told without the game is refused here, before it starts.
class ScriptReader {
public:
    struct Command {
        std::string place;  // "home.txt:2: way_in.txt:5: " for a line of a script that another plays
        ScriptAction action;
    };

    // Pictures go to the folder, which ends in "/". Without a server, orders to it are
    // refused. Throws std::runtime_error that names the place.
    static std::vector<Command> read(const std::filesystem::path& script, std::string shotFolder,
                                     SampleServer* server);

private:
    using Words = std::span<const std::string>;

    ScriptReader(std::string shotFolder, SampleServer* server)
        : shotFolder(std::move(shotFolder)), server(server) {}

    void readFile(const std::filesystem::path& script, const std::string& playedFrom);
    ScriptAction readAction(const std::string& name, Words values);
    ScriptAction readOrder(Words order) const;

    ScriptAction press(int finger, Vec2 point);
    ScriptAction move(int finger, Vec2 point);
    ScriptAction lift(int finger);
    Vec2& placeOf(int finger);
    int freeFinger() const;  // for taps and drags: the lowest, as a phone numbers them

    std::string shotFolder;
    SampleServer* server;
    std::vector<Command> commands;
    std::vector<std::filesystem::path> openScripts;  // each plays the next
    std::map<int, Vec2> heldFingers;                 // after the commands so far
};
