#pragma once

#include <span>
#include <string_view>

#include "Classes/Game/Battle/Battle.h"

// What the battle's scenes do to time and to the units. A unit that is leaving the field,
// is being carried or changes with its vehicle takes no direction.
namespace Direction {

constexpr float slowMotion = 0.6f;

// Time runs at this factor while it lives. Popups are painted later in the same frame.
class Pace {
public:
    explicit Pace(float factor) { graphics.frameTime *= factor; }
    ~Pace() { graphics.frameTime = frameTime; }
    Pace(const Pace&) = delete;
    Pace& operator=(const Pace&) = delete;

private:
    KSGraphics& graphics = *KSGraphics::Instance();
    const float frameTime = graphics.frameTime;
};

// Takes the frame's time off a timer. True once that is below 0.
inline bool runsOut(float& timer) { return (timer -= KSGraphics::Instance()->frameTime) < 0; }

// Also a wolf in its last attack, which is no longer dying and is invisible to others.
inline bool hasFallen(const Player& unit) { return unit.isDying() || unit.motion == MOTION_AFTER_DEATH; }
bool takesDirection(const Player& unit);
bool isFighter(const Player& unit);  // of the player's side: no building and no civilian

void letAct(Player& unit);
void letWalk(Player& unit);  // and act
void letWalk(std::span<Player* const> units);
void stop(Player& unit);

void showBars();  // the HUD's two
void hideBars();
// The large banner that announces a boss. Null when there is no room for it.
GameMessage* addNameBanner(std::string_view name);
void cover(int rgb, float alpha);  // the whole screen

}  // namespace Direction
