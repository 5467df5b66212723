#pragma once

#include <array>

#include "Classes/Game/Battle/Field/GameMessage.h"

class Player;

// The floating numbers and banners of one battle. With all 150 in use a new one is left
// out, and the caller gets null.
class GameMessageManager {
public:
    static constexpr int maxMessages = 150;

    ~GameMessageManager() { release(); }
    void init();
    void release();
    void removeAll();
    GameMessage* findEmtpy();

    // Damage is below 0, a heal above, a miss 0. None far off the screen.
    GameMessage* addDamageMessage(int value, bool critical, const Player* unit, Vec2 place);
    GameMessage* addBanner(int row, std::optional<Vec2> place = {});  // of "game_ui"
    GameMessage* addWarning(int row);  // a banner above the screen's middle, over the HUD
    void addReadyMessage();
    void addHeroLowHpMessage(int percent);

    // Only while the battle is played.
    void addComboMessage(int count);
    void addMaxComboMessage() { showCombo(MSG_MAX_COMBO, 0); }
    void addComboAttackMessage() { showCombo(MSG_COMBO_ATTACK, 0); }

    void paint();      // below the HUD
    void postPaint();  // over it

    std::array<GameMessage, maxMessages> slots;  // those not alive are free

private:
    GameMessage* add(int type, int value, int row, std::optional<Vec2> place);
    GameMessage* findShown(int firstType, int lastType);
    void showCombo(int type, int count);
    void paintPass(bool overHud);

    KSAnimationInfo* digitsAni = nullptr;
};
