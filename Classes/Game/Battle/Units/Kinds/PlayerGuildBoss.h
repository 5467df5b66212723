#pragma once

#include "Classes/Game/Battle/Units/Player.h"

// The guild's boss: a body below all units and an upper layer over them, which strikes. It
// never moves, and attacks now and then also when nobody is in range.
class PlayerGuildBoss : public Player {
public:
    void prePaint() override;
    void paint() override {}
    void postPaint() override;
    void setMotion(int newMotion) override;

private:
    struct Attack {
        int motion;
        int bodyRow;
        int upperRow;
        int slot;
        int skill;
    };

    void drawMotion() override;  // the body
    void drawMotionIdle() override;
    void drawMotionGen() override;
    void drawMotionDie() override;
    void drawMotionRemove() override {}
    void drawMotionIdleUp();

    const Attack* currentAttack() const;  // null in other motions

    bool secondVariant = false;  // of Attack_1
};
