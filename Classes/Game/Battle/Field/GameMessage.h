#pragma once

#include <optional>

#include "engine/animation/KSTicker.h"
#include "platform/Geometry.h"

struct KSAnimationInfo;

enum eGameMessage {
    MSG_ENEMY_DAMAGE = 0,
    MSG_OWN_DAMAGE = 1,
    MSG_CRITICAL = 2,
    MSG_MISS = 3,
    MSG_READY = 5,
    MSG_HEAL = 6,
    MSG_BANNER = 7,
    MSG_LOW_HP = 10,
    MSG_COMBO = 11,  // this one and the next two take turns in one place
    MSG_MAX_COMBO = 12,
    MSG_COMBO_ATTACK = 13,
};

// A number over a unit or a banner over the battle. It plays once.
class GameMessage {
public:
    // Without a set it is of the HUD's; without a place it shows in the screen's middle.
    void init(int messageType, int number, KSAnimationInfo* set, int setRow, std::optional<Vec2> place);
    bool paint(KSAnimationInfo* digits);  // true when it has played
    void end();

    int type = MSG_BANNER;
    int row = 0;
    int value = 0;
    bool alive = false;
    bool postPaint = false;  // over the HUD
    Vec2 pos;                // on the screen
    float size = 1;
    KSAnimationInfo* ani = nullptr;
    KSTicker ticker;

private:
    void initReady();
    bool drawRow(int setRow);
    bool drawAmount(int setRow, KSAnimationInfo* digits, int font);
    bool drawMiss();
    bool drawCombo(KSAnimationInfo* digits);
    void drawValue(int setRow, int object, KSAnimationInfo* digits, int font);
};
