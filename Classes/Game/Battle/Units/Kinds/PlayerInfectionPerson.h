#pragma once

#include "Classes/Game/Battle/Units/Kinds/SpeechBubble.h"
#include "Classes/Game/Battle/Units/Player.h"

// An infected civilian who flees toward the player's base. Once he is in view zombies can
// attack him, and he may turn into one at any time: that is his Die.
class PlayerInfectionPerson : public Player {
public:
    PlayerInfectionPerson() { bubble.callAtOnce(); }

    void setMove() override;

private:
    void drawMotion() override;
    void drawMotionWalk() override;
    void drawMotionDie() override;

    SpeechBubble bubble{140, 3};
};
