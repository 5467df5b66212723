#include "Classes/Game/Battle/Units/Kinds/PlayerPierrot.h"

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "engine/KSRandomUtility.h"

// It vanishes, appears and recovers. The act itself hits nobody.
void PlayerPierrot::drawMotionAttack_2() {
    switch (drawAttack(phasesAround(UnitRow::ZOMBIE_ATTACK_2, SLOT_NONE), nullptr)) {
        case PHASE_WIND_UP:
            resetAttackInfo(SLOT_ATTACK_2);
            jumpToTarget();
            break;
        case PHASE_STRIKE:
            resetAttackInfo(SLOT_ATTACK_2);
            motionPhase = PHASE_RECOVERY;
            break;
        case PHASE_RECOVERY: setMotion(MOTION_WALK); break;
    }
    setMove();
}

// Each pass over those in its reach gives them a better chance, and of several the last wins.
Player* PlayerPierrot::chooseTarget() const {
    const _HitRectF* const reach = getRect(areas[AREA_ATTACK_2]);
    Player* chosen = nullptr;
    for (int chance = 20; chance <= 100 && !chosen; chance += 10) {
        for (Player* unit : opponents()) {
            if (unit->canHit() && reaches(reach, *unit) && randomBelow(100) < chance) chosen = unit;
        }
    }
    return chosen;
}

// It lands on its own side of the target, and on the map.
void PlayerPierrot::jumpToTarget() {
    target = chooseTarget();
    if (!target) return;

    const float gap = Battle::scaled(200);
    const float margin = Battle::scaled(100);
    const float mapWidth = Battle::map().mapWidth;
    pos.x = target->pos.x + (facingFlipped ? -gap : gap);
    if (pos.x > mapWidth) pos.x = mapWidth - margin;
    if (pos.x < 0) pos.x = margin;
}
