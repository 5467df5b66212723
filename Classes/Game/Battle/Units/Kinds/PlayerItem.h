#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// Gold, a supply pack or a first-aid kit on the field. It drifts to the leading hero, and
// is gone after five seconds. It has no record and no gauge.
class PlayerItem : public Player {
public:
    using Player::init;
    void init(int itemId);

    int value = 0;
};
