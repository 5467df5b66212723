/*
 * A gate that stays hidden until it comes into view while no other gate is in charge. postPaint
 * then starts MOTION_GEN, and at the end of the opening row the gate registers itself as
 * units().subGate. When it falls it passes that place on to another open gate and, at a checkpoint
 * of an escape stage, frees the captives. Its two layers run on separate tickers, and the upper
 * one decides when a row is over.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerSubZombieGate.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row {
    ROW_UPPER = 0,
    ROW_LOWER = 1,
    ROW_UPPER_OPENS = 2,
    ROW_LOWER_OPENS = 3,
    ROW_UPPER_FALLS = 4,
    ROW_LOWER_FALLS = 5,
};

// As the player has it, or else as strong as the stage.
Player* addCaptive(int id) {
    const PlayerInfo* const record = UserDataManager::Instance()->findUnit(id);
    if (!record || !record->get(PLAYER_OWNED)) {
        return Battle::units().addArmy(id, Battle::stage().get(STAGE_INFO_ENEMY_LEVEL), {}, false, 0);
    }
    record->playEffect();
    return Battle::units().addArmy(*record, {}, false);
}

}  // namespace

void PlayerSubZombieGate::setMotion(int newMotion) {
    // Repeated calls stop here, so the activation and the release of captives below happen once
    // for a motion.
    if (newMotion == motion || isLeaving()) return;

    playMotion(newMotion, newMotion == MOTION_GEN || newMotion == MOTION_DIE);
    if (motion == MOTION_GEN && isCheckpoint()) Battle::stage().generators[checkpoint].active = true;
    if (!isDying()) return;

    // A gate that is not in charge must not touch subGate, or it could replace the one that is.
    if (Battle::units().subGate == this) handOver();
    if (isCheckpoint()) freeCaptives();
}

bool PlayerSubZombieGate::isCheckpoint() const {
    const StageInfo& stage = Battle::stage();
    // Both ends are checked because checkpoint is used as an index; its default of -1 means a gate
    // without one.
    return stage.mode == STAGE_MODE_ESCAPE && checkpoint >= 0 &&
           checkpoint < std::ssize(stage.escape.checkpoints);
}

void PlayerSubZombieGate::handOver() {
    const auto enemies = Battle::units().enemies();
    const auto next = std::ranges::find_if(enemies, [](const Player* enemy) {
        const auto* const gate = dynamic_cast<const PlayerSubZombieGate*>(enemy);
        // This gate is already dying when the search runs, so it cannot choose itself. If none is
        // found subGate becomes null, which lets a hidden gate open.
        return gate && gate->shown && !gate->isDying();
    });
    Battle::units().subGate = next == enemies.end() ? nullptr : *next;
}

void PlayerSubZombieGate::freeCaptives() {
    for (const EnemyGroup::Entry& entry : Battle::stage().escape.checkpoints[checkpoint].captured.entries) {
        for (int i = 0; i < entry.count; ++i) {
            Player* const unit = addCaptive(entry.id);
            // A failure ends this entry only; the next entry is still tried.
            if (!unit) break;
            unit->pos.x = pos.x;
            unit->guardMode = true;  // like those of a guard stage it has come by no button
        }
    }
}

void PlayerSubZombieGate::postPaint() {
    if (shown) return LayeredUnit::postPaint();

    // Only the right edge is tested, so a gate that lies left of the screen counts as in view.
    const bool inView = screenPos.x < graphics->screenWidth;
    if (!inView || Battle::units().subGate || Battle::manager().state != BATTLE_RUNNING) return;
    shown = true;
    setMotion(MOTION_GEN);
}

void PlayerSubZombieGate::drawLowerLayer() {
    if (!shown) return;
    drawRow(isDying() ? ROW_LOWER_FALLS : motion == MOTION_GEN ? ROW_LOWER_OPENS : ROW_LOWER, secondTicker);
}

void PlayerSubZombieGate::drawUpperLayer() {
    if (isDying()) {
        if (drawRow(ROW_UPPER_FALLS)) removed = true;
    } else if (motion != MOTION_GEN) {
        drawRow(ROW_UPPER);
    } else if (drawRow(ROW_UPPER_OPENS)) {
        setMotion(MOTION_IDLE);
        invisible = false;
        // Another gate may have finished opening first. It then keeps the place, and this one can
        // take over through handOver when that gate falls.
        if (!Battle::units().subGate) Battle::units().subGate = this;
    }
}
