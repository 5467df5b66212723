// A battle's life in memory: it loads one step a frame, every second one with work to do so
// that the bar moves, and is released at once.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"
#include "platform/Director.h"

namespace {

using Battle::scaled;

// Numbers of the frames in which loadGameRes has work. Frames between them, such as 37 to 43, only
// draw the bar. The order is binding: units and pools come before the teams, and the leader before
// his buttons.
enum LoadingStep {
    LOAD_START = 0,
    LOAD_PACE = 2,
    LOAD_MUSIC = 4,
    LOAD_HUD = 6,
    LOAD_CAMERA = 8,
    LOAD_UNITS = 10,
    LOAD_EFFECTS = 12,
    LOAD_MESSAGES = 14,
    LOAD_BULLETS = 16,
    LOAD_MAP = 18,
    LOAD_TEAMS = 20,
    LOAD_BOSS_TEAMS = 22,
    LOAD_HERO = 24,
    LOAD_FIRST_ENEMIES = 26,
    LOAD_DECK = 28,
    LOAD_HERO_BUTTONS = 30,
    LOAD_MODE = 32,
    LOAD_OBJECTS = 34,
    LOAD_BASE_WAVES = 36,
    LOAD_PLACED_GROUPS = 44,
    LOAD_LAST_OF_MODE = 46,
    LOAD_DONE = 48,
};

constexpr int raidMap = -1;
constexpr float bossSeconds = 300;

// The deck that belongs to a kind of battle. Types without a case share the deck of the stages, so
// a new type with a deck of its own needs a case here.
const NormalBattleInfo& deckOf(eBattleType type) {
    switch (type) {
        case BATTLE_CAMP: return account().campBattle.deck;
        case BATTLE_BOSS_DUNGEON: return account().bossDungeon.deck;
        case BATTLE_GUILD_DUNGEON: return account().guildDungeon.deck;
        case BATTLE_WARIGARI: return account().warigari.deck;
        case BATTLE_INFINITY: return account().infinity.deck;
        default: return account().stageDeck;
    }
}

// These bring all their fighters themselves.
bool hasOwnTeams(const StageInfo& stage) {
    return stage.isType({BATTLE_HERO, BATTLE_WORLD_BOSS, BATTLE_PROLOGUE, BATTLE_GUILD_BOSS});
}

int musicOf(const StageInfo& stage) {
    constexpr std::array ofMaps = {8, 7, 10, 6, 10, 8, 7, 6, 9, 8, 10};
    switch (stage.type) {
        case BATTLE_HERO: return 5;
        case BATTLE_WORLD_BOSS: return 6;
        case BATTLE_PROLOGUE: return 2;
        default:
            // Maps count from 1 and the array from 0: map 3 plays number 10. The range test also
            // keeps raidMap, which is -1, from becoming an index; such maps get a number drawn
            // from 8 upwards.
            return stage.map >= 1 && stage.map <= std::ssize(ofMaps) ? ofMaps[stage.map - 1]
                                                                     : 8 + randomBelow(3);
    }
}

std::string mapOf(const StageInfo& stage) {
    // Tested before the type, so a raid keeps its own background in any kind of battle.
    if (stage.map == raidMap) return "raid_bg1";

    switch (stage.type) {
        case BATTLE_HERO: return "MAP_14";
        case BATTLE_INFINITY: return "MAP_6";
        case BATTLE_WORLD_BOSS: return "MAP_13";
        case BATTLE_CAMP: return "MAP_10";
        default: return "MAP_" + std::to_string(stage.map);
    }
}

// A floor of the infinity battle is one tile of the first layer.
void fitFloor(MapManager& map, float width) {
    map.setMapWidth(width, true);
    // The test covers the very tile that is then reached by plain indices: set 0, frame 0, area 0.
    // Without it, a map lacking that tile would be read out of bounds.
    if (!map.mapAni || !map.mapAni->areaAt(0, 0, 0)) return;

    _HitRectF& tile = map.mapAni->subs[0].frames[0].areas[0].rect;
    tile.width = width;
    // Keeps the tile centred on its origin: a width of 1000 starts at -500.
    tile.x = -width / 2;
}

bool mayPlayByItself(const StageInfo& stage) {
    // Camp and boss dungeon allow it at any time, a stage only once its sub-chapter has been
    // cleared, and the remaining types not at all.
    if (stage.type != BATTLE_STAGE) return stage.isType({BATTLE_CAMP, BATTLE_BOSS_DUNGEON});

    const SubChapterInfo* const current = account().getNowSubChapter();
    return current && current->get(STAGE_STATE) == STAGE_CLEARED;
}

void preload(const EnemyGroup& group) {
    for (int i = 0; i < group.count; ++i) Battle::units().preload(group.entries[i].id);
}

// Takes null for an empty slot, so callers can pass on what they looked up without a test.
void preload(const PlayerInfo* record) {
    if (record) Battle::units().preload(record->get(PLAYER_ID));
}

void preloadActive(std::span<const StageInfo::Generator> generators) {
    for (const StageInfo::Generator& generator : generators) {
        if (generator.active) preload(generator.group);
    }
}

template <class Pool>
void makePool(std::unique_ptr<Pool>& pool) {
    // The pool is in its member before init runs, so whatever init calls can already reach it
    // there.
    pool = std::make_unique<Pool>();
    pool->init();
}

}  // namespace

// ---- Ways in ----

void GameManager::setBattleTutorial() {
    GameCanvas::Instance()->setGameState(GameState::Battle);
    DialogueManager::Instance()->init(TUTORIAL_FIRST_BATTLE, true);
    // The stage is read while its chapter's data is loaded; the chapter is freed only after that.
    loadChapterData(0);
    loadStageData(0, 0, true);
    freeChapterData();
}

void GameManager::tempInfinityGameStart() {
    account().heroBattle.resetInfo();
    account().heroBattle.setDefaultHeroStat();
    LobbyManager::Instance()->releaseLobbyRes();

    stage.reset();
    stage.type = BATTLE_INFINITY;
    stage.mode = STAGE_MODE_NONE;
    // Chooses the music alone, as mapOf has a fixed map for this type: the ninth entry in musicOf
    // is 9, hence bg9.mp3.
    stage.map = 9;
    stage.mapWidth = scaled(2000);
    GameCanvas::Instance()->setGameState(GameState::Battle);
}

// ---- The steps ----

bool GameManager::loadGameRes(int step) {
    // Step 0 is left out because startLoading brings in the loading screen during that very step.
    if (step > LOAD_START) LobbyManager::Instance()->drawLoadingScreen(step, LOAD_DONE);

    switch (step) {
        case LOAD_START: startLoading(); break;
        // Loading runs at normal speed, whatever the last battle left behind; the HUD puts the
        // player's speed back at LOAD_HUD.
        case LOAD_PACE: graphics->timeScale = 1; break;
        case LOAD_MUSIC:
            KSSound::Instance()->playMusic("bg" + std::to_string(musicOf(stage)) + ".mp3", true);
            break;
        case LOAD_HUD: initNewGame(); break;
        case LOAD_CAMERA: makePool(map); break;
        case LOAD_UNITS: playerManager = std::make_unique<PlayerManager>(); break;
        case LOAD_EFFECTS: makePool(effects); break;
        case LOAD_MESSAGES: makePool(messages); break;
        case LOAD_BULLETS: makePool(bullets); break;
        case LOAD_MAP: loadMap(); break;
        case LOAD_TEAMS: addTeams(); break;
        case LOAD_BOSS_TEAMS: addBossTeams(); break;
        // Needs the map and the unit manager from the steps before, since a hero's place may
        // depend on the map's width.
        case LOAD_HERO: stage.type == BATTLE_PROLOGUE ? addPrologueHeroes() : addLeadingHero(); break;
        case LOAD_FIRST_ENEMIES: preloadFirstEnemies(); break;
        case LOAD_DECK: preloadDeck(); break;
        case LOAD_HERO_BUTTONS: Battle::hud().setNormalModeHeroInfo(mainHero(), true); break;
        case LOAD_MODE: setModeData(); break;
        case LOAD_OBJECTS: stage.type == BATTLE_PROLOGUE ? addPrologueObjects() : setBarricade(); break;
        case LOAD_BASE_WAVES: preloadActive(stage.baseWaves); break;
        case LOAD_PLACED_GROUPS: preloadPlacedGroups(); break;
        case LOAD_LAST_OF_MODE: loadLastOfMode(); break;
        case LOAD_DONE: LobbyManager::Instance()->freeLoadingScreen(); break;
    }
    // Step by step, or the bar would stand still at its end. Before the first sets of the battle there
    // are only those that the lobby has left.
    if (step >= LOAD_HUD) platform::Director::Instance().decodePictures();
    // Tests for equality, so the caller has to go up by exactly one each time and must not skip
    // 48.
    return step == LOAD_DONE;
}

void GameManager::startLoading() {
    // Before anything loads into the places of the sets that they still point to.
    deleteBattleObjects();
    inGameSoundPreload();
    // Comes last, after the old battle is gone; from the next step on, the bar is drawn with it.
    LobbyManager::Instance()->loadLoadingScreen();
}

void GameManager::inGameSoundPreload() {
    constexpr std::array names = {
        "weAreUnderAttack",   "missionFailed",       "100",  "90",  "91",   "99",   "21",   "22",  "23",
        "incomingEnemyUnits", "missionAccomplished", "7010", "184", "7009", "7011", "5022", "5023"};

    KSSound& sound = *KSSound::Instance();
    sound.loadEffect(std::to_string(stage.readyVoice()) + ".mp3");
    // Each name becomes a std::string here, since a plain character pointer could not be joined to
    // the ending with +.
    for (const std::string name : names) sound.loadEffect(name + ".mp3");
}

// Resets what a battle counts, so that a stage played again starts from zero. openingDone is false
// until the opening has been shown.
void GameManager::initNewGame() {
    spawnVoice = 0;
    openingDone = false;
    stage.missionCounter = 0;
    stage.set(STAGE_INFO_KILLS, 0);
    Battle::hud().init(stage.type);  // with the player's game speed
}

void GameManager::loadMap() {
    map->loadMap(mapOf(stage));
    // Replaces the width that came with the map. Raid maps keep theirs, as the tests for raidMap
    // here and below ensure.
    if (stage.map != raidMap && stage.type == BATTLE_HERO) map->setMapWidth(scaled(7000), true);
    if (stage.map != raidMap && stage.type == BATTLE_INFINITY)
        fitFloor(*map, graphics->screenWidth + scaled(200));
    map->placeCamera(0);

    if (stage.isType({BATTLE_HERO, BATTLE_BOSS_DUNGEON})) {
        map->defaultZoom = stage.type == BATTLE_HERO ? 0.9f : 0.7f;
        map->setZoom(0, map->defaultZoom, 1, MapManager::noReturn);
    }
    if (stage.type == BATTLE_GUILD_BOSS) map->setMapWidth(scaled(4000), true);
}

// Only hero battles get both sides here. The other types with teams of their own are served in the
// next step or by the prologue.
void GameManager::addTeams() {
    if (stage.type == BATTLE_WARIGARI) account().warigari.addPhoneBooth();
    if (stage.type != BATTLE_HERO) return;

    playerManager->addMyTeamForHeroBattle();
    playerManager->addEnemyForHeroBattle();
}

void GameManager::addBossTeams() {
    if (!stage.isType({BATTLE_WORLD_BOSS, BATTLE_GUILD_BOSS})) return;

    stage.type == BATTLE_WORLD_BOSS ? playerManager->addPlayerForWorldBossBattle()
                                    : playerManager->addPlayerForGuildBossBattle();
    // Both boss battles last 300 seconds. Setting limit and rest together makes the elapsed time,
    // which is their difference, start at 0.
    stage.timeLeft = stage.timeLimit = bossSeconds;
}

void GameManager::addLeadingHero() {
    const PlayerInfo* const leader = deckOf(stage.type).getLeader();
    // An empty deck, a battle that brings its own fighters and an army-only stage all go without a
    // leader, so mainHero() may be null in later steps.
    if (!leader || hasOwnTeams(stage) || stage.isMode(STAGE_MODE_ARMY_ONLY)) return;

    Player* const hero = playerManager->addHero(*leader, {}, false);
    if (!hero) return;

    // Automatic play needs both the battle's permission and the player's saved choice. The HUD's
    // flag is set first and then passed on to the units.
    Battle::hud().autoHero = mayPlayByItself(stage) && account().getAutoHero();
    // He stays out of sight until the opening finds him in this motion and calls letHeroAppear.
    hero->setMotion(MOTION_OFF_SCREEN);
    playerManager->setHeroAutoPlay(Battle::hud().autoHero);
    // Hero and camera both start in the middle: a map 3000 wide puts them at 1500.
    if (stage.type == BATTLE_WARIGARI) hero->pos.x = map->cameraPos.x = map->mapWidth / 2;
}

// Only loads what the first enemies need and adds nobody to the field. The source depends on the
// battle: the current infinity level, a fixed list for the first tutorial, or else the active
// generators.
void GameManager::preloadFirstEnemies() {
    constexpr std::array ofFirstBattle = {11017, 10048, 10113, 1057, 1058};
    if (hasOwnTeams(stage)) return;

    if (stage.type == BATTLE_INFINITY) {
        // There may be no current level, in which case nothing is loaded ahead.
        if (const auto* const level = account().infinity.currentLevel()) preload(level->monsters);
    } else if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_FIRST_BATTLE)) {
        for (const int id : ofFirstBattle) playerManager->preload(id);
    } else {
        preloadActive(stage.generators);
    }
}

void GameManager::preloadDeck() {
    if (hasOwnTeams(stage) || stage.type == BATTLE_WARIGARI) return;

    // Deck slots count from 1 up to and including members; a null from an empty one is skipped by
    // preload.
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot) preload(deckOf(stage.type).getSlot(slot));
}

void GameManager::preloadPlacedGroups() {
    for (const StageInfo::PlacedGroup& placed : stage.placedGroups) {
        // A group counts as placed only with an x above 0, so unused entries cost no loading.
        if (placed.x > 0) preload(placed.group);
    }
}

void GameManager::loadLastOfMode() {
    const ClientUserInfo* const opponent = account().campBattle.opponent.get();
    if (stage.type == BATTLE_CAMP && opponent) {
        // An opponent's members count from 0, unlike the slots of a deck.
        for (int i = 0; i < NormalBattleInfo::members; ++i) preload(opponent->member(i));
    } else if (stage.type == BATTLE_INFINITY) {
        account().infinity.addPlayer(true);
    } else if (stage.type == BATTLE_WORLD_BOSS) {
        playerManager->calDrawOrder();
        // The camera starts at the first hero, and the count is checked because the team may be
        // empty.
        if (playerManager->heroCount() > 0) map->cameraPos.x = playerManager->getHero(0)->pos.x;
    }
}

// ---- Release ----

void GameManager::releaseGameRes() {
    // The battle's objects go first, as they point to animations that are released further down.
    deleteBattleObjects();
    KSSound::Instance()->stopMusic();
    KSSound::Instance()->freeAllEffect();
    LobbyManager::Instance()->freeLoadingScreen();
    graphics->releaseAllAnimation();

    // Graphics outlive the battle. One that ended paused, sped up or shaken would otherwise pass
    // that state on to the next screen.
    graphics->setAniPause(false);
    graphics->timeScale = 1;
    graphics->setParticleOffSet(0, 0);
}

// With all that points to them or to their sets.
void GameManager::deleteBattleObjects() {
    graphics->releaseAllParticleEmitter();
    // The HUD's panels point to units, so it lets go before the unit manager is destroyed. At the
    // first battle the pointers below are still empty, and resetting them does nothing.
    Battle::hud().releaseRes();
    playerManager.reset();
    map.reset();
    effects.reset();
    bullets.reset();
    messages.reset();

    // These do not own what they point to, so they are cleared by hand once the owners are gone.
    tipAni = prologue.mainAni = nullptr;
    account().campBattle.opponentHero = nullptr;
    account().heroBattle.opponentUnits = {};
}
