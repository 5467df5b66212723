// What wins and loses each type of battle. A rule stops for the frame once it has ended it.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerEventZombieGate.h"
#include "engine/KSRandomUtility.h"

namespace {

using Battle::scaled;
using Direction::runsOut;

constexpr int incomeTimer = 0;
constexpr int guardCostume = 2;
constexpr int firstSpawnVoice = 21;
constexpr int spawnVoices = 3;

// A unit that doesn't exist isn't dying, so a battle without a base or a boss is neither lost nor
// won on its account.
bool isDying(const Player* unit) { return unit && unit->isDying(); }

bool hasFighterOf(const NormalBattleInfo& deck) {
    return std::ranges::any_of(Battle::units().heroes(),
                               [&](const Player* unit) { return deck.findRecord(unit->id()); });
}

// The generator pauses and starts its list again. With roundsLeft at 2, the second call switches
// it off. When rounds is 0 nothing is counted and it goes on without end.
void endRound(StageInfo::Generator& generator) {
    generator.countdown = generator.roundPause;
    generator.rewind();
    if (generator.rounds > 0 && --generator.roundsLeft <= 0) generator.active = false;
}

}  // namespace

void GameManager::procRule() {
    // Asked before the state, because this battle runs its rule in other states than
    // BATTLE_RUNNING too.
    if (stage.type == BATTLE_HERO) return procHeroBattle();
    if (state != BATTLE_RUNNING) return;

    switch (stage.type) {
        case BATTLE_WORLD_BOSS: return procWorldBossBattle();
        case BATTLE_BOSS_DUNGEON:
        case BATTLE_GUILD_DUNGEON: return procBossDungeonBattle();
        case BATTLE_CAMP: return procCampBattle();
        case BATTLE_WARIGARI: return account().warigari.procWaveData();
        case BATTLE_INFINITY: return account().infinity.procWaveData();
        case BATTLE_GUILD_BOSS: return procGuildBossBattle();
        default: return procNormaStage();
    }
}

void GameManager::procPlant() {
    if (!delayProc(incomeTimer)) return;

    Battle::hud().addStorage(stage.get(STAGE_INFO_INCOME));
    resetDelay(incomeTimer);
}

// It follows the game's speed, and loses no time in a hitch.
bool GameManager::procClock() {
    stage.timeLeft -= graphics->rawFrameTime * graphics->timeScale;
    // Exactly zero still counts as having time. At a time scale of 2, a frame of 0.02 seconds
    // takes 0.04 off.
    return stage.timeLeft >= 0;
}

// ---- The campaign ----

void GameManager::procNormaStage() {
    procPlant();
    const bool hasTime = procClock();
    procEnemyBase();
    // The loss is looked at before any mode's victory, so a target that dies in the frame the time
    // runs out no longer wins the battle.
    if (!hasTime || isDying(playerManager->myBase)) setState(BATTLE_LOST);
    if (state != BATTLE_RUNNING) return;

    if (stage.mode == STAGE_MODE_GUARD) procGuardModeStage();
    if (stage.mode == STAGE_MODE_TARGET && isDying(playerManager->boss)) setState(BATTLE_WON);
    if (stage.mode == STAGE_MODE_CHASE) procChaseModeStage();
    if (stage.mode == STAGE_MODE_ESCAPE) procEscapeModeStage();

    // In this mode the enemies need the sub gate: without one the generators stand still, timers
    // included.
    const bool hasNoWayIn = stage.mode == STAGE_MODE_ESCAPE && !playerManager->subGate;
    if (state != BATTLE_RUNNING || hasNoWayIn) return;
    for (StageInfo::Generator& generator : stage.generators) {
        if (generator.active) procGenerator(generator);
    }
}

// Does one thing a frame: it counts down the pause, or the time to the next enemy, or it spawns.
// Both timers slow down as the field fills: up to 9 enemies divide the time by 1, while 25 divide
// it by 25 / 10 + 1 = 3.
void GameManager::procGenerator(StageInfo::Generator& generator) {
    const int crowding = playerManager->enemyCount() / 10 + 1;
    const float time = graphics->frameTime / static_cast<float>(crowding);
    // Zero is still waiting, so a countdown set to 0 takes one more frame before anything can
    // come.
    if (generator.countdown >= 0) {
        generator.countdown -= time;
    } else if (generator.spawnTimer > 0) {
        generator.spawnTimer -= time;
    } else {
        generator.spawnTimer = generator.spawnInterval;
        // An id of 0 brings nobody, but the turn is counted below all the same.
        if (const int id = generator.nextEnemy()) spawnEnemy(id);
        if (generator.countEnemy()) endRound(generator);
    }
}

void GameManager::spawnEnemy(int id) {
    Player* const enemy = playerManager->addStageEnemy(id);
    if (!enemy) return;

    if (randomBelow(100) < 30) {
        // The voices take turns: 21, 22, 23, then 21 again. About three enemies in ten are heard.
        Battle::playSound(firstSpawnVoice + spawnVoice);
        spawnVoice = (spawnVoice + 1) % spawnVoices;
    }
    // The boss is on the move in this mode, so its helpers appear half a screen to its right
    // instead of at their usual place.
    if (stage.mode == STAGE_MODE_TARGET && playerManager->boss)
        enemy->pos.x = playerManager->boss->pos.x + graphics->screenCentre.x;
}

void GameManager::procGuardModeStage() {
    for (StageInfo::Guard& guard : stage.guards) {
        // The delay of a guard is asked only while he is active, so each entry is placed once.
        if (!guard.active || !runsOut(guard.delay)) continue;

        guard.active = false;
        placeGuards(guard);
        // The next ones wait: a second dialogue would take this one's place.
        if (guard.dialogue > 0)
            return startDialogue(std::exchange(guard.dialogue, 0), true, &GameManager::doPostActionDialogue);
    }
}

void GameManager::placeGuards(const StageInfo::Guard& guard) {
    const int kind = getDataKind(guard.unitId);
    // Only units that a guarding mission names get a mark on the minimap and a gauge.
    const bool isGuarded = std::ranges::any_of(stage.subMissions, [&](const StageInfo::SubMission& mission) {
        return mission.kind == MISSION_GUARD && mission.goal == guard.unitId;
    });

    for (int i = 0; i < guard.count; ++i) {
        Player* const unit = playerManager->addGuardModePlayer(kind, guard.unitId, scaled(guard.x));
        if (!unit) return;

        if (kind == KIND_HERO) unit->set(PLAYER_COSTUME, guardCostume);
        if (!isGuarded) continue;
        unit->minimapMarked = true;
        unit->initHPGauge();
    }
}

void GameManager::procChaseModeStage() {
    Player* const chased = playerManager->chaseTarget;
    if (!chased) return;
    // Checked before the escape, so a target that dies at the map's end still wins the battle.
    if (chased->isDying()) return setState(BATTLE_WON);
    if (chased->pos.x > map->mapWidth - scaled(100)) return setState(BATTLE_LOST);

    for (StageInfo::Chase::Step& step : stage.chase.steps) {
        // Asked again for each step, because a step can start a dialogue and the battle may not be
        // running after it.
        if (state == BATTLE_RUNNING) procChaseStep(step, *chased);
    }
}

// The chased one turns round and calls for help, then runs on.
void GameManager::procChaseStep(StageInfo::Chase::Step& step, Player& chased) {
    if (step.state == StageInfo::CHASE_WAITING && runsOut(step.delay)) {
        step.state = StageInfo::CHASE_TURNED;
        chased.facingFlipped = chased.isConfused();  // the confusion's end turns him again
        if (step.dialogue > 0) startDialogue(step.dialogue, false, &GameManager::doPostActionDialogue);

        // The step counts generators from 1: a 2 means generators[1]. With 0, or a number past the
        // end, the gate gets an empty generator.
        const bool namesGenerator = step.generator >= 1 && step.generator <= std::ssize(stage.generators);
        PlayerEventZombieGate::raise(chased.pos.x + scaled(300), namesGenerator
                                                                     ? stage.generators[step.generator - 1]
                                                                     : StageInfo::Generator{});
    } else if (step.state == StageInfo::CHASE_TURNED && runsOut(step.runTime)) {
        chased.setMotion(MOTION_WALK);
        // The motion may be refused. The step then stays in CHASE_TURNED and tries again in the
        // next frame.
        if (chased.motion != MOTION_WALK) return;

        step.state = StageInfo::CHASE_DONE;
        // The opposite of what was set when he turned, so he faces his way again. Confusion swaps
        // both values.
        chased.facingFlipped = !chased.isConfused();
    }
}

void GameManager::procEscapeModeStage() {
    if (mainHero() && mainHero()->pos.x > map->mapWidth - scaled(200)) setState(BATTLE_WON);
}

// ---- The other battles ----

void GameManager::procWorldBossBattle() {
    const bool hasTime = procClock();
    account().worldBoss.procBattle();
    // An empty list passes all_of, so having no heroes left is a loss as well.
    if (!hasTime || std::ranges::all_of(playerManager->heroes(), isDying)) return setState(BATTLE_LOST);

    // Its HP are those that all players have left it, and only its gauge knows them.
    const Player* const boss = playerManager->boss;
    if (boss && boss->hpShown <= 0 && !boss->isDying()) setState(BATTLE_WON);
}

void GameManager::procBossDungeonBattle() {
    procPlant();
    // The loss comes first: if base and boss fall in the same frame, the battle is lost.
    if (!procClock() || isDying(playerManager->myBase)) return setState(BATTLE_LOST);
    if (isDying(playerManager->boss)) setState(BATTLE_WON);
}

void GameManager::procCampBattle() {
    if (!procClock()) return setState(BATTLE_LOST);

    procPlant();
    procEnemyBaseForCampBattle();
    account().campBattle.procBattle();
    if (isDying(playerManager->enemyBase)) setState(BATTLE_WON);
}

void GameManager::procGuildBossBattle() {
    // An optional. Once it holds a value, that alone decides, and a false in it is a loss. While
    // it is empty the battle goes on.
    if (stage.wonByGuild) return setState(*stage.wonByGuild ? BATTLE_WON : BATTLE_LOST);

    const GuildInfo& guild = account().guild;
    GuildBossInfo* const boss = guild.boss.get();
    // Before the clock, so that the damage of the last frame is still handled.
    if (boss) boss->procDamage();
    if (!procClock()) return setState(BATTLE_LOST);

    if (!boss && guild.id != 0 && guild.bossBattle.running) return;  // it comes after a new account
    // Lost too when no unit of any deck is on the field.
    if (!boss || std::ranges::none_of(boss->decks, hasFighterOf)) return setState(BATTLE_LOST);
    if (isDying(playerManager->boss)) setState(BATTLE_WON);
}
