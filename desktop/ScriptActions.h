#pragma once

#include <functional>
#include <string>

#include "platform/Geometry.h"
#include "platform/Input.h"

// One look at the game between two frames, with the number of frames since its first
// look. True when the next action may follow at once. Throws std::runtime_error when
// the game isn't as it should be.
using ScriptAction = std::function<bool(int frame)>;

// What the commands of a script do. Positions count design units from the top left.
namespace ScriptActions {

// These wait for as many frames as the limit at most.
ScriptAction see(std::string text, int limit);
ScriptAction gone(std::string text, int limit);
ScriptAction end(int limit);

ScriptAction wait(int frames);
ScriptAction shot(std::string path);

// The game sees each step of a finger or a key in a frame of its own.
ScriptAction press(int finger, Vec2 point);
ScriptAction move(int finger, Vec2 point);
ScriptAction lift(int finger, Vec2 point);
ScriptAction drag(int finger, Vec2 from, Vec2 to, int frames);
ScriptAction tapLabel(int finger, std::string text);
ScriptAction key(platform::Key key);
// Presses the back key for as long as the text shows, until it has stayed away for these frames.
ScriptAction dismiss(std::string text, int calmFrames);
// Taps where the hand of a tutorial points, once it shows and until its row is over.
ScriptAction follow(int finger, int limit);
ScriptAction type(std::string text);

}  // namespace ScriptActions
