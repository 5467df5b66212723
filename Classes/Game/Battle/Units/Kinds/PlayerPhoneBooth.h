#pragma once

#include "Classes/Game/Battle/Units/Kinds/WaitingUnit.h"

// A booth with a civilian in it, who comes free when the leading hero has stood there long
// enough; halfway through, zombies come. Its fall loses the battle.
class PlayerPhoneBooth : public WaitingUnit {
public:
    PlayerPhoneBooth();

    void drawHP() override;
    void drawMapPos() override;

private:
    enum DamageState { INTACT, BREAKING, BROKEN };
    enum HumanState {
        HUMAN_IDLE,
        HUMAN_PACING,
        HUMAN_DYING,
        HUMAN_ESCAPING,
        HUMAN_EDGE_ACTION_0,  // what he may do at a wall before he turns
        HUMAN_EDGE_ACTION_1,
        HUMAN_GONE,
    };

    // ---- The booth ----
    void drawMotion() override;
    void drawMotionIdle() override;
    void drawMotionDie() override;
    void drawMotionRemove() override;
    void drawStanding(int row, int shakingRow);
    void drawWarigariGauge();

    // ---- The rescue ----
    void checkHero();
    void callZombies(Player& hero);
    void open();

    // ---- The civilian in it ----
    void drawHumanMotion();
    void drawHumanMotionIdle();
    void drawHumanMotionWalk();
    void drawHumanMotionDie();
    void drawHumanMotionEscape();
    void drawHumanMotionEdgeAction0();
    void drawHumanMotionEdgeAction1();
    bool drawHumanRow(int row);
    void setHumanState(HumanState next);
    Vec2 humanOffset() const;  // from the booth, at size 1
    Vec2 humanPos() const;     // on the screen

    DamageState damageState = INTACT;
    bool shaking = false;
    bool halfWayDone = false;
    bool opened = false;

    const int humanIndex;  // which of the two civilians
    KSAnimationInfo* const humanAni;
    KSTicker humanTicker;
    HumanState humanState = HUMAN_PACING;
    float paceOffset = 0;
    bool pacingRight = false;
    bool edgeActionsAllowed = true;
    int edgeStep = 0;
};
