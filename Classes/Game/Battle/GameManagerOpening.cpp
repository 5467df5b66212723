// From the end of the loading to the first frame of play, and the dialogues in a battle.

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "platform/Director.h"

namespace {

constexpr float openingSeconds = 4;
constexpr float readySeconds = 1.5f;

constexpr int framesAfterBanner = 2;

// Those that come out of the ground, the air or the screen have to finish that.
void overwriteMotions(std::span<Player* const> units, eMotion motion) {
    for (Player* unit : units) {
        // Relies on the order of eMotion: whatever lies between these two values counts as still
        // coming.
        const bool isComing = unit->motion >= MOTION_GEN_UNDERGROUND && unit->motion <= MOTION_GEN_ON_SCREEN;
        if (!isComing && !unit->isDying()) unit->motion = motion;
    }
}

}  // namespace

// Does one step per frame with subState as the counter. What follows the return runs once, in the
// frame of the last step, when all units exist.
void GameManager::drawGameLoading() {
    if (!loadGameRes(subState++)) return;

    map->defaultZoom = 0.9f;
    playerManager->calDrawOrder();
    overwriteMotions(playerManager->enemies(), MOTION_IDLE);
    if (stage.type == BATTLE_STAGE) initNormarlBattleEnemy();
    if (stage.type == BATTLE_HERO) initNewGameForHeroBattle();
    platform::Director::Instance().decodePictures();

    graphics->tutorialMode ? setState(BATTLE_TUTORIAL) : startOpening();
}

// Picks the way into play: some types go straight on to postState, bosses and the infinity battle
// have entrances of their own, and the rest show the field for four seconds.
void GameManager::startOpening() {
    switch (stage.type) {
        case BATTLE_HERO:
        case BATTLE_PROLOGUE: return postState();
        case BATTLE_WARIGARI: postState(); return letHeroAppear(map->mapWidth / 2);
        case BATTLE_WORLD_BOSS: return setState(BATTLE_OPENING);
        case BATTLE_BOSS_DUNGEON:
        case BATTLE_GUILD_DUNGEON:
        case BATTLE_GUILD_BOSS: return setState(BATTLE_BOSS_ENTERS);
        case BATTLE_INFINITY: return setState(BATTLE_INFINITY_START);
        default:
            setState(BATTLE_OPENING);
            stateTimer = openingSeconds;
            map->setTarget(openingTarget(), false);
    }
}

// The unit on which the stage turns: the one chased, the player's base in an escape, else the
// guarded unit or, without one, the enemy's base.
Player* GameManager::openingTarget() const {
    if (stage.isMode(STAGE_MODE_CHASE)) return playerManager->chaseTarget;
    if (stage.isMode(STAGE_MODE_ESCAPE)) return playerManager->myBase;
    return playerManager->guardedUnit ? playerManager->guardedUnit : playerManager->enemyBase;
}

// ---- The camera shows the field ----

void GameManager::drawGameOpening() {
    const bool isOver = Direction::runsOut(stateTimer);
    map->followRate = 1.5f;
    drawGamePlaying();
    // The state is tested again because the frame just played may have changed it; going on would
    // overwrite that change.
    if (!isOver || state != BATTLE_OPENING) return;

    // One of three ways on. A tutorial goes before the stage's own dialogue and replaces it, since
    // startTutorial marks the dialogue as shown.
    if (const int tutorial = dueTutorial(); tutorial != TUTORIAL_NONE) {
        startTutorial(tutorial);
    } else if (stage.openingDialogue != 0 && stage.openingDialogue != StageInfo::dialogueShown) {
        startOpeningDialogue();
    } else {
        openingDone = true;
        postState();
    }

    if (mainHero() && mainHero()->motion == MOTION_OFF_SCREEN) letHeroAppear(Battle::scaled(400));
    if (stage.isMode(STAGE_MODE_ESCAPE)) {
        // Takes the place of the 1.5 set above once the opening is over.
        map->followRate = 2;
        map->defaultZoom = 0.65f;
    }
}

int GameManager::dueTutorial() const {
    const std::pair<eTutorial, bool> occasions[] = {
        {TUTORIAL_CAMP_BATTLE, stage.type == BATTLE_CAMP},
        {TUTORIAL_WORLD_BOSS_BATTLE, stage.type == BATTLE_WORLD_BOSS},
        {TUTORIAL_ARTILLERY, stage.type == BATTLE_STAGE && playerManager->cannon},
        {TUTORIAL_RESCUE, stage.isMode(STAGE_MODE_RESCUE)},
    };
    for (const auto& [tutorial, fits] : occasions) {
        // The first entry that fits and is unfinished wins, so the order of the table is the order
        // of precedence.
        if (fits && !UserDataManager::Instance()->getTutorialFinish(tutorial)) return tutorial;
    }
    return TUTORIAL_NONE;
}

void GameManager::startTutorial(int tutorial) {
    DialogueManager& dialogue = *DialogueManager::Instance();
    dialogue.init(tutorial, true);
    if (tutorial != TUTORIAL_RESCUE) dialogue.setPostAction([this] { doPostActionDialogue(); });
    stage.openingDialogue = StageInfo::dialogueShown;
    setState(stage.type == BATTLE_STAGE ? BATTLE_TUTORIAL : BATTLE_DIALOGUE);
}

void GameManager::startOpeningDialogue() {
    // The exchange takes the id and leaves the mark in its place, so the dialogue cannot start
    // twice.
    startDialogue(std::exchange(stage.openingDialogue, StageInfo::dialogueShown), false,
                  &GameManager::doPostActionDialogue);
    Direction::hideBars();
    // Has to follow startDialogue, which sets it to true. False sends doPostActionDialogue to
    // postState, which brings back the bars hidden here; true would lead straight into play.
    openingDone = false;
}

void GameManager::letHeroAppear(float x) {
    Player* const hero = mainHero();
    if (!hero) return;

    Direction::letAct(*hero);
    hero->setMotion(MOTION_GEN);
    hero->pos.x = x;
}

// Leaves the opening. Hero battles and the prologue have a state of their own next; the others get
// the ready banner for 1.5 seconds.
void GameManager::postState() {
    if (!openingDone) Direction::showBars();
    if (stage.type == BATTLE_HERO) return setState(BATTLE_HERO_WAVE_START);
    if (stage.type == BATTLE_PROLOGUE) {
        prologue.resetUiCanvas();
        return setState(BATTLE_PROLOGUE_SCENE);
    }

    setState(BATTLE_READY);
    stateTimer = readySeconds;
    if (stage.type != BATTLE_WORLD_BOSS) messages->addReadyMessage();
}

// ---- The ready banner ----

void GameManager::drawGameReady() {
    const bool isOver = Direction::runsOut(stateTimer);
    drawGamePlaying();
    if (!isOver || state != BATTLE_READY) return;

    if (stage.type == BATTLE_WORLD_BOSS) return setState(BATTLE_BOSS_ENTERS);
    // Counts on after the banner's time is up: from a subState of 0, the frames that see 0 and 1
    // pass and the one that sees 2 starts play.
    if (subState++ == framesAfterBanner) startRunning();
}

void GameManager::startRunning() {
    map->followRate = 5;
    setState(BATTLE_RUNNING);
    if (stage.type == BATTLE_STAGE) {
        for (Player* enemy : playerManager->enemies()) {
            // Only idle enemies set off, so those still emerging finish first, and the base stays
            // where it is.
            if (enemy != playerManager->enemyBase && enemy->motion == MOTION_IDLE)
                enemy->setMotion(MOTION_WALK);
        }
    } else {
        overwriteMotions(playerManager->enemies(), MOTION_WALK);
    }

    if (LobbyManager::Instance()->autoRepeat) {
        // Cleared first, so that setAutoHero starts from the same value whatever the HUD held
        // before.
        Battle::hud().autoHero = false;
        Battle::hud().setAutoHero();
    }
    // Reads and clears the wish in one step, so the tip opens once.
    if (std::exchange(showTip, false)) openTip();
}

// ---- Dialogues ----

void GameManager::startDialogue(int id, bool pausesBattle, void (GameManager::*next)()) {
    setState(BATTLE_DIALOGUE);
    // Lets a dialogue during play return to play; startOpeningDialogue takes it back for its own.
    openingDone = true;

    DialogueManager& dialogue = *DialogueManager::Instance();
    dialogue.init(id, false);
    dialogue.pauseBattle = pausesBattle;
    dialogue.setPostAction([this, next] { (this->*next)(); });
}

void GameManager::doPostActionDialogue() {
    DialogueManager::Instance()->pauseBattle = false;
    // The battle may have been decided meanwhile, and its result must not be replaced by a return
    // to play. The pause is lifted before this, in either case.
    if (isDecided()) return;
    if (stage.type != BATTLE_HERO) return openingDone ? setState(BATTLE_RUNNING) : postState();

    setState(BATTLE_RUNNING);
    Direction::letWalk(playerManager->heroes());
    Direction::letWalk(playerManager->enemies());
}
