#include "Classes/Game/Battle/Units/Kinds/PlayerCannon.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row { ROW_IDLE = 0, ROW_AIMS = 4, ROW_FIRES = 5, ROW_BARRAGE = 6, ROW_WRECK = 12, ROW_BURSTS = 13 };
enum DeathPhase { BURSTING = 0, WRECKED = 1 };

}  // namespace

void PlayerCannon::drawMotion() {
    if (isDying()) return drawMotionDie();
    if (motion == MOTION_ATTACK_1) return drawMotionAttack_1();
    drawMotionIdle();
}

void PlayerCannon::drawMotionIdle() { drawLoop(ROW_IDLE); }

void PlayerCannon::drawMotionAttack_1() {
    if (motionPhase >= PHASE_RECOVERY) return drawAttackDefault();
    if (drawRow(motionPhase == PHASE_WIND_UP ? ROW_AIMS : ROW_FIRES)) setPhase(motionPhase + 1);
}

// A shell for each frame of the row but the first.
void PlayerCannon::drawAttackDefault() {
    const bool ended = drawRow(ROW_BARRAGE);
    if (graphics->getAniPause()) return;  // a frame stays new for as long as that lasts

    if (ticker.main.newFrame && ticker.main.frame != 0) dropShell(ticker.main.frame);
    if (ended) setMotion(MOTION_IDLE);
}

// From left to right across the view, in two lines.
void PlayerCannon::dropShell(int number) {
    const Vec2 offset{Battle::scaled(300) * number - 700, Battle::scaled(number % 2 ? 180 : -20)};
    damageInfo = getDamage(nullptr);
    FX* const shell =
        Battle::effects().addOnce(FXManager::ROW_SHELL, nullptr, Battle::map().cameraPos + offset, 1.2f);
    if (!shell) return;
    shell->hitsOwnSide = enemySide;
    shell->arm(damageInfo);
}

void PlayerCannon::drawMotionDie() {
    if (Battle::units().cannon == this) Battle::units().cannon = nullptr;

    if (motionPhase == WRECKED) {
        drawRow(ROW_WRECK);
    } else if (drawRow(ROW_BURSTS)) {
        setPhase(WRECKED);
    }
}
