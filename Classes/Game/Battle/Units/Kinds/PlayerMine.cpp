/*
 * A mine that waits until the x of an opponent who is not dying lies within its span, then removes
 * itself and leaves an armed blast in its place to do the damage.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerMine.h"

#include "Classes/Game/Battle/Battle.h"

void PlayerMine::init(const SkillInfo* skill, KSAnimationInfo* set, int row, Vec2 position) {
    ani = set;
    aniIndex = row;
    pos = position;
    areas[AREA_BODY] = graphics->getAreaByType(set, row, 0, AREA_BODY);
    invisible = true;
    if (skill) skills[0].paste(*skill);
}

void PlayerMine::prePaint() {
    setScreenPos();
    hitCheck();

    const KSDrawGuard guard(*graphics);
    setLook(unitScale, false);
    drawLoop(aniIndex);
}

void PlayerMine::hitCheck() {
    const auto stepsOnIt = [this](const Player* unit) { return !unit->isDying() && spans(unit->pos.x); };
    if (std::ranges::none_of(opponents(), stepsOnIt)) return;

    // Set before the blast is asked for, so the mine is spent even when addOnce returns null.
    removed = true;
    FX* const blast = Battle::effects().addOnce(FXManager::ROW_MINE_BLAST, nullptr, pos, 1);
    if (!blast) return;
    const SkillInfo* const skill = skillAt(0);
    blast->hitsOwnSide = enemySide;
    blast->arm(skill ? getDamage(skill) : damageInfo, skill);
}
