#pragma once

#include <algorithm>

#include "Classes/Game/Battle/Field/BulletManager.h"
#include "Classes/Game/Battle/Field/FXManager.h"
#include "Classes/Game/Battle/Field/GameMessageManager.h"
#include "Classes/Game/Battle/Field/MapManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "engine/drawing/KSGraphics.h"

// The battle being fought, as all that lives in it reaches it. Map, units and pools are
// there from the battle's loading to its release; only its manager has to ask.
namespace Battle {

inline GameManager& manager() { return *GameManager::Instance(); }
inline StageInfo& stage() { return manager().stage; }
inline MapManager& map() { return *manager().map; }
inline PlayerManager& units() { return *manager().playerManager; }
inline FXManager& effects() { return *manager().effects; }
inline BulletManager& bullets() { return *manager().bullets; }
inline GameMessageManager& messages() { return *manager().messages; }
inline InGameUI& hud() { return *InGameUI::Instance(); }

// Distances in the code and in tables are virtual pixels; the map counts design units.
inline float scaled(float virtualPixels) { return virtualPixels * KSGraphics::Instance()->aniScale; }

// A part of a whole for a gauge or a pie, 0 to 1. Nothing of nothing.
inline float share(float part, float whole) { return whole > 0 ? std::clamp(part / whole, 0.0f, 1.0f) : 0; }
// Moves a value toward its goal, by this many times the gap a second.
inline void ease(float& value, float goal, float rate) {
    value += (goal - value) * rate * KSGraphics::Instance()->frameTime;
}

void drawPie(Vec2 centre, float radius, float part, int rgb, float alpha);  // a part from 0 to 1

void playSound(int number);  // nothing for 0 or less
// A set that somebody may have loaded already, else loaded at the screen's scale. Null
// when there is no such file.
KSAnimationInfo* findOrLoad(std::string_view name);
// Likewise, but its plainer twin where the player asks for that and there is one.
KSAnimationInfo* findOrLoadInQuality(const std::string& name);

}  // namespace Battle
