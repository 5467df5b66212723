#pragma once

#include "Classes/Game/Battle/Units/Buff.h"
#include "Classes/Game/Data/SkillInfo.h"

class Player;

// What a unit fires: a shell, something that rolls along the ground, or a zone that stands.
// It hurts the units that it meets, by itself or through its hit effect.
class Bullet {
public:
    bool paint();  // true when it is finished

    bool alive = false;
    Vec2 pos;
    Player* owner = nullptr;
};
