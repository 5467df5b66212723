#pragma once

#include "engine/KSUICanvas.h"

class Player;

enum eBattleState { BATTLE_PAUSED = 0, BATTLE_LOADING = 5, BATTLE_RUNNING = 21 };

// The battle, the top-level screen while one is fought.
class GameManager : public KSUICanvas {
public:
    static GameManager* Instance();

    // The battle's pace: this factor times the one of the game speed that the player chose.
    void setAnimationSpeed(float factor);

    Player* mainHero = nullptr;  // the player's leading hero, null when there is none

private:
    GameManager() = default;
};
