// The entrance of a boss, and the floors of the infinity battle.

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"
#include "platform/Director.h"

namespace {

using Battle::scaled;
using Direction::runsOut;

// A floor starts by the same steps as a boss enters.
enum EntranceStep { ENTRANCE_BEGINS = 0, ENTRANCE_BANNER = 1, ENTRANCE_WAITS = 2, ENTRANCE_ENDS = 3 };
enum GuildBossStep { GUILD_BOSS_COMES = 0, GUILD_BOSS_WAITS = 1, GUILD_BOSS_GROWS = 2 };
// These steps, the guild boss's and the entrance's all live in the same subState, so a number
// means something only together with the state and the stage's type. Zero is the first step in all
// three.
enum NextFloorStep { FLOOR_DONE = 0, FLOOR_DARKENS = 1, FLOOR_IS_LEFT = 2 };

constexpr float bannerSeconds = 3;

bool isDungeon(const StageInfo& stage) { return stage.isType({BATTLE_BOSS_DUNGEON, BATTLE_GUILD_DUNGEON}); }

// The table runs from boss 11001 without gaps: 11004 has index 3 and gets 70008. A boss without a
// voice needs its 0 to keep the others in place, and an id outside the table gets 0 too.
int voiceOf(int bossId) {
    constexpr int firstBoss = 11001;
    constexpr std::array voices = {70006, 70002, 70008, 70004, 70003, 70013, 70005, 70010,
                                   0,     0,     0,     70004, 70003, 70010, 70005, 70014,
                                   70014, 70009, 70007, 70002, 70012, 70003, 70011, 70008};
    const int index = bossId - firstBoss;
    return index >= 0 && index < std::ssize(voices) ? voices[index] : 0;
}

void announceBoss(int id) {
    constexpr int voiceFrame = 1;
    Direction::addNameBanner(DesignTables::getName(id));

    KSAnimationInfo* const set = Battle::hud().gameUiAni;
    // Writes into the loaded set itself, so the voice stays there for the next banner. That is why
    // a 0 has to be written as well: it clears the voice of the boss before.
    if (set && set->frameAt(UI_ROW_BOSS_BANNER, voiceFrame))
        set->subs[UI_ROW_BOSS_BANNER].frames[voiceFrame].props[FRAME_SOUND] = voiceOf(id);
}

void closeInOn(Player& boss, float followRate, float zoom, float zoomHold) {
    MapManager& map = Battle::map();
    map.setTarget(&boss, false);
    map.followRate = followRate;
    map.setZoom(1, zoom, 0.3f, zoomHold);
    map.setShake(scaled(5), 2.5f);
    Battle::manager().setAnimationSpeed(Direction::slowMotion);
    KSSound::Instance()->playMusic("bg5.mp3", true);
}

// A boss that comes into a running battle has the field to itself.
void clearField() {
    const PlayerManager& units = Battle::units();
    for (Player* hero : units.heroes()) {
        // This function runs in each frame of the entrance. A hero thrown back below is idle from
        // then on, and this check keeps him from being thrown again.
        if (hero->motion == MOTION_IDLE || !Direction::takesDirection(*hero) || !Direction::isFighter(*hero))
            continue;

        hero->setMotion(MOTION_IDLE);
        // Locked only after the idle motion is set, since the lock would stand in its way.
        hero->canChangeMotion = false;
        // The leader goes 300 back and the others 300 to 399, so that they don't end up in one
        // heap.
        hero->setKnockBackForced(
            scaled(hero->isMainHero() ? 300 : static_cast<float>(300 + randomBelow(100))), 1);
        hero->showEmoticon(EMOTICON_ALARMED);
    }
    for (Player* enemy : units.enemies()) {
        if (enemy != units.boss) Direction::stop(*enemy);
    }
}

// Each side stops somewhere in its half of the floor.
void takePlaces() {
    // Gives 200 to 945 for heroes and 400 to 1145 for enemies, before scaling. It is drawn anew
    // for each unit and each frame, so units that arrive together still stop apart.
    const auto someWay = [](int least) { return scaled(static_cast<float>(least + 5 * randomBelow(150))); };
    for (Player* hero : Battle::units().heroes()) {
        if (hero->motion == MOTION_WALK && hero->pos.x > someWay(200)) Direction::stop(*hero);
    }
    for (Player* enemy : Battle::units().enemies()) {
        if (enemy->motion == MOTION_WALK && enemy->pos.x < Battle::map().mapWidth - someWay(400))
            Direction::stop(*enemy);
    }
}

}  // namespace

// ---- A boss enters ----

void GameManager::drawGameBossGen() {
    if (stage.type == BATTLE_GUILD_BOSS) return drawGuildBossGen();

    const Direction::Pace pace(subState == ENTRANCE_BEGINS ? 1 : 0.5f);
    drawScene({});
    // The scene may have changed the state while it was drawn, and then the entrance must not go
    // on.
    if (state != BATTLE_BOSS_ENTERS) return;
    if (stage.type != BATTLE_WORLD_BOSS && !isDungeon(stage)) clearField();

    Player* const boss = playerManager->boss;
    switch (subState) {
        case ENTRANCE_BEGINS: return bringBoss();
        case ENTRANCE_BANNER:
            if (boss) announceBoss(boss->id());
            subState = ENTRANCE_WAITS;
            stateTimer = bannerSeconds;
            return;
        case ENTRANCE_WAITS:
            if (!runsOut(stateTimer)) return;
            if (boss) boss->canChangeMotion = false;
            return endBossIntroduction();
        case ENTRANCE_ENDS:
            // Runs out at once after endBossIntroduction(), unless a dialogue comes between. The
            // dialogue's end leads back to this step.
            if (!runsOut(stateTimer)) return;
            endEntrance();
            if (isDungeon(stage) && mainHero()) letHeroAppear(mainHero()->pos.x);
            // The stage must have at least one generator here. Its last one is the boss's.
            stage.generators.back().active = true;  // its followers
            stage.generators.back().countdown = 0;
            return;
    }
}

void GameManager::bringBoss() {
    Direction::hideBars();
    // Only BATTLE_BOSS_DUNGEON brings a group. The guild's dungeon takes the single boss of
    // addBoss(), though isDungeon() holds for both.
    Player* const boss = stage.type == BATTLE_BOSS_DUNGEON ? addDungeonEnemies() : addBoss();
    playerManager->boss = boss;
    if (!boss) return setState(BATTLE_LOST);

    const bool isWorldBoss = stage.type == BATTLE_WORLD_BOSS;
    boss->pos = {map->mapWidth - 200, isWorldBoss ? playerManager->getGenPosYInHeroBattle(3, 5)
                                                  : playerManager->getGenPosYInHeroBattle(0, 1)};
    boss->bossGauge = true;
    boss->initHPGauge();
    boss->hpBarShown = true;

    closeInOn(*boss, isDungeon(stage) ? 1.5f : 0.5f, 1.2f, 0.1f);
    // After the boss has its place, which is thus measured from the end the map had before.
    map->moveRightEnd(1.5f * graphics->screenWidth);
    map->defaultZoom = 0.81f;
    subState = ENTRANCE_BANNER;
}

// The stage's modeParameter is one less than the boss's id. The motion is unlocked first, so that
// the entrance can start.
Player* GameManager::addBoss() {
    Player* const boss = playerManager->addStageEnemy(stage.modeParameter + 1);
    if (!boss) return nullptr;

    boss->canChangeMotion = true;
    boss->setMotion(MOTION_BOSS_GEN);
    return boss;
}

// Returns the first of them, the boss.
Player* GameManager::addDungeonEnemies() {
    // A copy, so the entry filled in below for an empty group doesn't reach the account. The loop
    // passes through all entries and not just group.count of them, which is why count may stay 0.
    EnemyGroup group = account().bossDungeon.enemies;
    if (group.count == 0) group.entries[0] = {.id = account().bossDungeon.bossId, .count = 1};

    Player* first = nullptr;
    for (const EnemyGroup::Entry& entry : group.entries) {
        for (int i = 0; i < entry.count; ++i) {
            Player* const enemy = playerManager->addStageEnemy(entry.id);
            // Gives up this entry only. The next ones are still tried, so the first enemy returned
            // may come from a later entry.
            if (!enemy) break;

            enemy->setMotion(MOTION_IDLE);
            enemy->pos = {map->mapWidth, playerManager->getGenPosY()};
            if (!first) first = enemy;
        }
    }
    return first;
}

void GameManager::endBossIntroduction() {
    subState = ENTRANCE_ENDS;
    stateTimer = 0;
    // Set to 0 as it is read, so the dialogue can't start a second time when the entrance goes on.
    if (stage.bossDialogue > 0)
        startDialogue(std::exchange(stage.bossDialogue, 0), true, &GameManager::doPostActionBossDialogue);
}

void GameManager::doPostActionBossDialogue() {
    // Lifted even when the battle is decided, or the pause would outlast the dialogue. The decided
    // state itself is left alone.
    DialogueManager::Instance()->pauseBattle = false;
    if (isDecided()) return;

    setState(BATTLE_BOSS_ENTERS);
    // Without this step the entrance could begin again and bring a second boss.
    subState = ENTRANCE_ENDS;
}

// Ends a boss's entrance and the start of an infinity floor alike. It gives the camera back and
// undoes what closeInOn() set for the target and the follow rate.
void GameManager::endEntrance() {
    setState(BATTLE_RUNNING);
    Direction::showBars();
    map->setTarget(nullptr, false);
    map->followRate = 6;

    for (Player* hero : playerManager->heroes())
        hero->isMainHero() ? Direction::letAct(*hero) : Direction::letWalk(*hero);
    // A boss may be in no side's list while it enters.
    if (playerManager->boss) Direction::letWalk(*playerManager->boss);
    Direction::letWalk(playerManager->enemies());
}

// The boss itself starts the battle, at the end of its entrance.
void GameManager::drawGuildBossGen() {
    Player* const boss = playerManager->boss;
    if (!boss) return setState(BATTLE_LOST);

    if (subState == GUILD_BOSS_COMES) {
        // Both scales start at 1.1, so easing one towards the other changes nothing until
        // bossScale gets another value.
        boss->unitScale = playerManager->bossScale = 1.1f;
        stateTimer = 3;
        subState = GUILD_BOSS_WAITS;
    } else if (subState == GUILD_BOSS_WAITS) {
        if (runsOut(stateTimer)) subState = GUILD_BOSS_GROWS;
    } else {
        Battle::ease(boss->unitScale, playerManager->bossScale, 3);
    }
    // Started again whenever it is over, so the boss stays in this motion for the whole entrance.
    if (boss->motion != MOTION_GEN) boss->setMotion(MOTION_GEN);
    drawScene({.bodies = false});
}

// ---- A floor of the infinity battle ----

void GameManager::drawGameInfinityModeStart() {
    drawScene({});
    // Asked after the scene, which may have left this state.
    if (state != BATTLE_INFINITY_START) return;
    if (subState == ENTRANCE_BEGINS) return startFloor();
    // In each frame of the banner step, as the units are still walking in.
    if (subState == ENTRANCE_BANNER) takePlaces();
    if (!runsOut(stateTimer)) return;

    switch (subState) {
        case ENTRANCE_BANNER:
            messages->addReadyMessage();
            subState = ENTRANCE_WAITS;
            return;
        case ENTRANCE_WAITS: return endBossIntroduction();
        case ENTRANCE_ENDS: return endEntrance();
    }
}

void GameManager::startFloor() {
    subState = ENTRANCE_BANNER;
    // Five seconds for the teams to walk in. A floor with a single monster replaces this with the
    // banner's three below.
    stateTimer = 5;
    map->defaultZoom = 0.9f;
    if (mainHero()) mainHero()->pos.x = 0;
    Direction::letWalk(playerManager->heroes());
    Direction::letWalk(playerManager->enemies());
    messages->removeAll();
    // The level is read only after this, since setStage() prepares the floor it belongs to.
    account().infinity.setStage();

    const auto* const level = account().infinity.currentLevel();
    if (!level || !level->singleMonster || playerManager->enemyCount() == 0) return;

    // The count checked above guarantees that enemy 0 exists.
    Player& boss = *playerManager->getEnemy(0);
    closeInOn(boss, 1.5f, 1.5f, 0.5f);
    stateTimer = bannerSeconds;
    Direction::addNameBanner(getName(boss.id()));
}

// The team walks off to the right, where the floor is a little longer for that.
void GameManager::drawGameInfinityModeNext() {
    InGameUI& hud = Battle::hud();
    const float extension = graphics->screenCentre.x;
    // Moved by hand, by a fixed way each frame, up to the map's end. The scene is therefore drawn
    // with its own camera off.
    map->cameraPos.x = std::min(map->cameraPos.x + scaled(15), map->mapWidth);
    map->setOffsets();
    drawScene({.camera = false});
    hud.drawFade();
    if (state != BATTLE_INFINITY_NEXT) return;

    if (subState == FLOOR_DONE) {
        subState = FLOOR_DARKENS;
        hud.stopHero();
        Direction::letWalk(playerManager->heroes());
        hud.setFade(FADE_UNDIM, 0, 2);
        map->setZoom(0, map->defaultZoom, 1, MapManager::noReturn);
        // Lengthens the floor by half a screen. The same length must be taken off before the next
        // floor, or each one would be longer than the last.
        map->moveRightEnd(extension);
    } else if (subState == FLOOR_DARKENS) {
        subState = FLOOR_IS_LEFT;
        // Longer than the 0.9 given to the fade, so the picture is dark before the floor is left.
        stateTimer = 2.5f;
        hud.setFade(FADE_DIM, 1, 0.9f);
    } else if (runsOut(stateTimer)) {
        map->moveRightEnd(-extension);
        leaveFloor();
    } else {
        for (Player* hero : playerManager->heroes()) {
            // The old end plus 400: with a map now 3000 wide and an extension of 500, heroes stop
            // past 2500 + 400 = 2900 at a scale of 1.
            if (hero->motion == MOTION_WALK && hero->pos.x > map->mapWidth - extension + scaled(400))
                Direction::stop(*hero);
        }
    }
}

void GameManager::leaveFloor() {
    for (Player* hero : playerManager->heroes()) hero->pos.x = 0;
    // The stage is set before the players are added to it. startFloor() sets it once more when the
    // new floor begins.
    account().infinity.setStage();
    account().infinity.addPlayer(false);
    platform::Director::Instance().decodePictures();
    setState(BATTLE_INFINITY_START);
    // Hides this last frame, in which the heroes already stand at the start of the next floor.
    Direction::cover(0x000000, 1);
}
