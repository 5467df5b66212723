/*
 * Raises a gate with its own copy of a wave, lets the wave's zombies out one by one and then takes
 * the gate away. The upper layer drives this: the end of its rising row starts the wave, procWave
 * spawns until the wave is used up, and the end of the leaving row removes the gate.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerEventZombieGate.h"

#include "Classes/Game/Battle/Battle.h"

namespace {

enum Row {
    ROW_UPPER = 0,
    ROW_LOWER = 1,
    ROW_UPPER_RISES = 2,
    ROW_LOWER_RISES = 3,
    ROW_UPPER_LEAVES = 6,
    ROW_LOWER_LEAVES = 7,
};

constexpr float lingerSeconds = 2;

}  // namespace

Player* PlayerEventZombieGate::raise(float x, const StageInfo::Generator& wave) {
    auto* const gate = dynamic_cast<PlayerEventZombieGate*>(
        Battle::units().addStageEnemy(OBJECT_EVENT_GATE, Vec2{x, Battle::map().groundCentre}));
    if (!gate) return nullptr;

    gate->removing = true;
    gate->wave = wave;
    gate->setMotion(MOTION_GEN);
    return gate;
}

void PlayerEventZombieGate::setMotion(int newMotion) {
    if (newMotion == MOTION_DIE) newMotion = MOTION_REMOVE;  // a victory fells all enemies
    if (newMotion == motion || isLeaving()) return;
    if (motion == MOTION_GEN && newMotion != MOTION_REMOVE) return;  // its wave starts once it has risen
    playMotion(newMotion, newMotion == MOTION_GEN || newMotion == MOTION_REMOVE);
}

void PlayerEventZombieGate::drawLowerLayer() {
    drawRow(isLeaving()            ? ROW_LOWER_LEAVES
            : motion == MOTION_GEN ? ROW_LOWER_RISES
                                   : ROW_LOWER,
            secondTicker);
}

void PlayerEventZombieGate::drawUpperLayer() {
    if (isLeaving()) {
        if (drawRow(ROW_UPPER_LEAVES)) removed = true;
    } else if (motion == MOTION_GEN) {
        if (drawRow(ROW_UPPER_RISES)) startWave();
    } else {
        drawRow(ROW_UPPER);
        if (!graphics->getAniPause()) procWave();
    }
}

void PlayerEventZombieGate::startWave() {
    // Goes past setMotion, which refuses Idle as long as the gate is still rising.
    playMotion(MOTION_IDLE, false);
    wave.active = true;
    wave.rewind();
}

void PlayerEventZombieGate::procWave() {
    if (!wave.active) {
        // The wave is over here, so this counts down the seconds the gate still lingers.
        wave.roundPause -= graphics->frameTime;
        if (wave.roundPause < 0) setMotion(MOTION_REMOVE);
        return;
    }
    if (wave.spawnTimer > 0) {
        wave.spawnTimer -= graphics->frameTime;
        return;
    }

    wave.spawnTimer = wave.spawnInterval;
    // An id of 0 spawns nothing, but the turn is still counted below, so the wave comes to its end
    // in any case.
    if (const int zombieId = wave.nextEnemy()) spawn(zombieId);
    if (!wave.countEnemy()) return;
    wave.active = false;
    wave.roundPause = lingerSeconds;
}

void PlayerEventZombieGate::spawn(int zombieId) {
    constexpr int rageMs = 10000;

    Player* const zombie = Battle::units().addStageEnemy(zombieId);
    if (!zombie) return;
    // It was added without a position, so it is moved to the gate before it gets its ten seconds
    // of buffs.
    zombie->pos.x = pos.x;
    zombie->addBuff(BUFF_SPEED, 15000, rageMs, false);
    zombie->addBuff(BUFF_DEF, 13000, rageMs, false);
}
