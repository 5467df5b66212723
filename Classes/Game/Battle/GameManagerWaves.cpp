// When the enemy base has lost enough HP it throws its attackers back and sends a wave. It
// can't be hurt meanwhile. A stage's last wave comes with a scene.

#include <limits>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerEventZombieGate.h"
#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"

namespace {

using Battle::scaled;
using Wave = StageInfo::Generator;

struct WaveBuff {
    eBuffType type = BUFF_NONE;
    int value = 0;
    int durationMs = 0;
};

// The fixed settings of a kind of wave. procWave recognises campWave by its address, so pass the
// constants themselves and never a copy.
struct WaveKind {
    // aniIndex is added when the blast is drawn: the first wave sets it to 1, so an early wave
    // there uses row 8 + 1 = 9.
    int damageRow;  // of the base's set, less its damage stage
    int blastRow;
    float leaderThrow;  // virtual pixels
    float othersThrow;
    float shakeSeconds;
    bool isScene = false;  // all stop, and its zombies turn back for the hero
    std::array<WaveBuff, 3> buffs{};
};

constexpr WaveKind earlyWave = {
    .damageRow = 8,
    .blastRow = FXManager::ROW_BASE_BLAST,
    .leaderThrow = 300,
    .othersThrow = 400,
    .shakeSeconds = 1,
    .buffs = {{{BUFF_MV_SPEED, 15000, 20000}, {BUFF_SPEED, 15000, 20000}, {BUFF_DEF, 13000, 20000}}},
};
constexpr WaveKind finalWave = {
    .damageRow = 7,
    .blastRow = FXManager::ROW_EXPLOSION,
    .leaderThrow = 500,
    .othersThrow = 600,
    .shakeSeconds = 4,
    .isScene = true,
    .buffs = {{{BUFF_MV_SPEED, 15000, 15000}, {BUFF_ATT, 13000, 15000}, {BUFF_DEF, 15000, 30000}}},
};
// It has no buffs because sendEnemy applies them, and a camp's units come through sendSquads
// instead.
constexpr WaveKind campWave = {
    .damageRow = 8,
    .blastRow = FXManager::ROW_BASE_BLAST,
    .leaderThrow = 400,
    .othersThrow = 500,
    .shakeSeconds = 1,
};

constexpr int noWave = -1;
// Slow motion fills the first four of these seconds and normal speed the last three.
constexpr float sceneSeconds = 7;
constexpr float fullSpeedSeconds = 3;  // the last of them

// One that has begun goes on to its end, even when the base is healed meanwhile.
int dueWave(const Player& base) {
    const int hp = base.get(PLAYER_HP);
    const int fullHp = base.get(PLAYER_MAXHP);
    const auto& waves = Battle::stage().baseWaves;
    const auto due = std::ranges::find_if(waves, [=](const Wave& wave) {
        // The first match wins, so when a hard blow makes two waves due at once, the second waits
        // until the first is no longer active.
        return wave.active && (wave.announced || hp < wave.startHp(fullHp));
    });
    return due == waves.end() ? noWave : static_cast<int>(due - waves.begin());
}

// ---- Its start ----

void begin(Wave& wave, Player& base, double defenceFactor) {
    // Keeps dueWave returning this wave whatever the HP does, and keeps its announcement from
    // being repeated.
    wave.announced = true;
    // Stays set while the wave lasts; procWave clears it together with the wave's active flag.
    base.removing = true;
    constexpr double most = std::numeric_limits<int>::max();
    // Worked out in double and clamped, since a large defence times 10 could pass the range of
    // int. It builds on the current value: two waves at 1.5 take 1000 to 1500 and then 2250.
    base.set(PLAYER_DEF, static_cast<int>(std::clamp(base.get(PLAYER_DEF) * defenceFactor, 0.0, most)));
}

void announce(Wave& wave, Player& base) {
    begin(wave, base, 1.5);
    Battle::messages().addWarning(UI_ROW_WAVE_BANNER);
    KSSound::Instance()->playEffect("incomingEnemyUnits.mp3");
}

// All of the opponent's squads that he has deployed since the last wave.
void sendSquads(CampBattleInfo& camp) {
    for (int i = 0; camp.opponent && i < std::ssize(camp.slots); ++i) {
        CampBattleInfo::DeploySlot& slot = camp.slots[i];
        // Member 0 is the leader, who has no slot, so slot 0 belongs to member 1.
        const PlayerInfo* const member = camp.opponent->member(i + 1);
        if (slot.id == -1 || !member) continue;

        // The exchange marks the whole squad as sent and yields the old count: with a size of 5
        // and 2 sent before, three go out now. A later wave finds nothing left unless the squad
        // has grown.
        for (int sent = std::exchange(slot.deployed, slot.squadSize); sent < slot.squadSize; ++sent) {
            Player* const unit = Battle::units().addArmy(*member, {}, true);
            if (!unit) break;
            unit->pos.x = Battle::map().mapWidth;
        }
    }
}

// ---- The base bursts ----

void addBlasts(const Player& base, const WaveKind& kind) {
    if (base.ani)
        Battle::effects().addFX(FX_NORMAL, base.ani, kind.damageRow + base.aniIndex, FX::playOnce, base.pos,
                                base.unitScale);
    if (!Battle::units().mainHero || account().lowGraphics) return;

    Vec2 place = base.pos;
    for (const float step : {100.0f, 200.0f, 300.0f}) {
        // The steps add up, so the blasts lie 100, 300 and 600 to the left of the base, and 60,
        // 120 and 180 along the other axis.
        place = place + Vec2{scaled(-step), scaled(60)};
        Battle::effects().addOnce(kind.blastRow, nullptr, place, 1.5f);
    }
}

bool isOnItsFeet(const Player& unit) { return unit.motion < MOTION_GEN && Direction::takesDirection(unit); }

void haltAll() {
    Player* const leader = Battle::units().mainHero;
    // A leader who is walking back is straightened out first, even if he is not among those
    // stopped below.
    if (leader && leader->turnedBack) {
        leader->turnedBack = leader->facingFlipped = false;
        leader->resetKnockBack();
    }
    for (Player* hero : Battle::units().heroes()) {
        if (!isOnItsFeet(*hero) || !Direction::isFighter(*hero)) continue;
        hero->showEmoticon(EMOTICON_ALARMED);
        Direction::stop(*hero);
    }
    for (Player* enemy : Battle::units().enemies()) {
        if (isOnItsFeet(*enemy)) Direction::stop(*enemy);
    }
}

void burst(const Player& base, const WaveKind& kind) {
    addBlasts(base, kind);
    // Halting comes before the throw, because it resets the leader's knock-back and would
    // otherwise meddle with the one given below.
    if (kind.isScene) haltAll();

    for (Player* hero : Battle::units().heroes()) {
        if (!isOnItsFeet(*hero) || !Direction::isFighter(*hero)) continue;
        if (hero->isMainHero()) {
            hero->setKnockBackForced(scaled(kind.leaderThrow), 1);
        } else {
            // A spread of up to 99 keeps the others from landing on one spot: an early wave throws
            // them 400 to 499.
            hero->setKnockBackForced(scaled(kind.othersThrow + static_cast<float>(randomBelow(100))), 2);
        }
    }
    Battle::map().setShake(scaled(20), kind.shakeSeconds);
}

// ---- Its enemies ----

// True after the last.
bool sendEnemy(Wave& wave, const WaveKind& kind) {
    const int id = wave.nextEnemy();
    if (Player* const enemy = id ? Battle::units().addStageEnemy(id) : nullptr) {
        for (const WaveBuff& buff : kind.buffs) enemy->addBuff(buff.type, buff.value, buff.durationMs, false);
        if (kind.isScene) {
            // The wrecker is the exception: it keeps going and doesn't turn back for the hero.
            enemy->turnsToHero = id != ZOMBIE_WRECKER;
            enemy->turnedBack = false;
            enemy->turnTimer = 2;
        }
    }
    // Counted even when there was no id or no unit could be made. Otherwise the wave would not end
    // and the base would keep its flag.
    return wave.countEnemy();
}

// A camp's wave has come whole at its start, and lasts a beat for each member but the leader.
bool countBeat(Wave& wave) {
    const ClientUserInfo* const opponent = account().campBattle.opponent.get();
    // With five members it ends on the fourth beat. Without an opponent the first beat ends it.
    return ++wave.currentEntry >= (opponent ? std::ssize(opponent->members) : 0) - 1;
}

void procWave(int index, Player& base, const WaveKind& kind) {
    Wave& wave = Battle::stage().baseWaves[index];
    // The scene calls this until its time is up, and the wave's last enemy may have left before
    // that.
    if (!wave.active) return;

    // One wait at a time: the pause between rounds runs out first, and the spawn timer starts
    // counting on a later frame.
    float& wait = wave.roundPause > 0 ? wave.roundPause : wave.spawnTimer;
    if (wait > 0) {
        wait -= KSGraphics::Instance()->frameTime;
        return;
    }

    const int damageStage = index + 1;
    // The exchange lets the base burst once for each wave, together with the first enemy and not
    // with the announcement. aniIndex has to change first, as addBlasts picks its row by it.
    if (std::exchange(base.aniIndex, damageStage) != damageStage) burst(base, kind);
    wave.spawnTimer = wave.spawnInterval;
    const bool isOver = &kind == &campWave ? countBeat(wave) : sendEnemy(wave, kind);
    // Lets the base be hit again and lets dueWave move on to the next wave.
    if (isOver) wave.active = base.removing = false;
}

// ---- The scene of the last wave ----

// They line up before their base.
void gatherEnemies() {
    float line = Battle::map().mapWidth - scaled(350);
    for (Player* enemy : Battle::units().enemies()) {
        // An enemy stops once it has come out past its place in the line; one still behind it
        // walks on. Places start 350 from the edge and lie 10 apart.
        if (enemy->pos.x < line && isOnItsFeet(*enemy)) Direction::stop(*enemy);
        line += scaled(10);
    }
}

void releaseAll() {
    for (Player* hero : Battle::units().heroes()) {
        // The other fighters are sent walking at once, while the leader and those who are not
        // fighters are merely allowed to act again.
        const bool walks = !hero->isMainHero() && Direction::isFighter(*hero);
        walks ? Direction::letWalk(*hero) : Direction::letAct(*hero);
    }
    Direction::letWalk(Battle::units().enemies());
}

}  // namespace

void GameManager::procEnemyBase() {
    // Before the test for a base, so trucks also come on stages that have none.
    procBossTrucks();
    Player* const base = playerManager->enemyBase;
    if (!base) return;

    const bool isTargetStage = stage.mode == STAGE_MODE_TARGET;
    // On a target stage the base's fall does not decide the battle, so the waves are looked at
    // even then.
    if (!isTargetStage && base->isDying()) return setState(BATTLE_WON);

    const int index = dueWave(*base);
    if (index == noWave) return;

    Wave& wave = stage.baseWaves[index];
    // Last means that no other wave is still active, whatever its index. A target stage has no
    // last wave and therefore no scene.
    const bool isLast = !isTargetStage && std::ranges::count(stage.baseWaves, true, &Wave::active) == 1;
    if (isLast && !wave.announced) {
        // Stored before the state changes, because drawGameNormalStageEnemyBaseWave finds its wave
        // by it.
        lastWave = index;
        return setState(BATTLE_LAST_WAVE);
    }
    if (!wave.announced) announce(wave, *base);
    // A last wave that has been announced also comes through here after its scene, so enemies
    // still due are sent in normal play.
    procWave(index, *base, isLast ? finalWave : earlyWave);
}

void GameManager::procBossTrucks() {
    for (StageInfo::Generator& truck : stage.bossTrucks) {
        // The active test comes first, so the countdown of a spent or unused truck is left alone.
        if (!truck.active || !Direction::runsOut(truck.countdown)) continue;

        truck.active = false;
        messages->addWarning(UI_ROW_TRUCK_BANNER);
        Player* const gate =
            PlayerEventZombieGate::raise(scaled(static_cast<float>(truck.x)), stage.baseWaves[0]);
        if (!gate) continue;
        map->setTarget(gate, false);
        map->followRate = 3;
    }
}

void GameManager::procEnemyBaseForCampBattle() {
    Player* const base = playerManager->enemyBase;
    const int index = base && !base->isDying() ? dueWave(*base) : noWave;
    if (index == noWave) return;

    // Runs once for each wave: announce sets the flag, and the squads go out in the same step.
    if (!stage.baseWaves[index].announced) {
        announce(stage.baseWaves[index], *base);
        sendSquads(account().campBattle);
    }
    procWave(index, *base, campWave);
}

void GameManager::drawGameNormalStageEnemyBaseWave() {
    drawGamePlaying();
    if (state != BATTLE_LAST_WAVE) return;

    Player* const base = playerManager->enemyBase;
    // On the scene's first frame this sets stateTimer, so it must come before the timer is read
    // below.
    if (base && !stage.baseWaves[lastWave].announced) announceLastWave(*base);

    const bool isOver = Direction::runsOut(stateTimer);
    if (stateTimer < fullSpeedSeconds) setAnimationSpeed(1);
    // Goes on during the scene, so the base bursts and sends its enemies while the camera is on
    // it.
    if (base) procWave(lastWave, *base, finalWave);
    if (!isOver) return gatherEnemies();

    // The wave may still be unfinished here; procEnemyBase takes it up again in the running state.
    setState(BATTLE_RUNNING);
    Direction::showBars();
    releaseAll();
}

void GameManager::announceLastWave(Player& base) {
    // Ten times the defence, against one and a half for an earlier wave.
    begin(stage.baseWaves[lastWave], base, 10);
    if (GameMessage* const banner = Direction::addNameBanner("LAST WAVE")) {
        banner->postPaint = true;
        banner->ticker.setSpeed(0.8f);
    }

    stateTimer = sceneSeconds;
    map->setTarget(&base, false);
    map->targetTime = 4;
    map->setZoom(1, 1.4f, 1.5f, 2);
    Direction::hideBars();
    // Holds until stateTimer drops below fullSpeedSeconds, when the draw method sets the speed
    // back to 1.
    setAnimationSpeed(Direction::slowMotion);
}
