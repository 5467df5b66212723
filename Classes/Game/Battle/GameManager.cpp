// The battle's states, its frame, its touches and its keys.

#include "Classes/Game/Battle/GameManager.h"

#include <optional>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSSound.h"
#include "platform/services/Settings.h"

namespace {

constexpr auto lowGraphicKey = "LOWGRAPHIC";
constexpr float hearingMargin = 200;  // beyond the screen's sides

// No time passes and no animation moves while it lives.
class Freeze {
public:
    Freeze() { graphics.setAniPause(true); }
    ~Freeze() {
        // The pause is switched off without regard to what it was before, so one Freeze must not
        // live inside another.
        graphics.rawFrameTime = rawFrameTime;
        graphics.setAniPause(false);
    }

private:
    // Has to stay above rawFrameTime, whose initialiser already uses it; members are initialised
    // in the order of their declaration.
    KSGraphics& graphics = *KSGraphics::Instance();
    const Direction::Pace pace{0};
    const float rawFrameTime = std::exchange(graphics.rawFrameTime, 0);
};

// What is drawn while it lives registers no buttons.
class ButtonHold {
public:
    ButtonHold() { graphics.buttonHold(true); }
    ~ButtonHold() { graphics.buttonHold(wereHeld); }

private:
    KSGraphics& graphics = *KSGraphics::Instance();
    // Read before the constructor's body sets the hold, so holds can be nested: the inner one
    // leaves the outer one's in force.
    const bool wereHeld = graphics.areButtonsHeld();
};

}  // namespace

GameManager* GameManager::Instance() {
    // Never deleted, so no destructor runs at exit after the engine's own objects may have gone.
    static GameManager* const instance = new GameManager;
    return instance;
}

GameManager::GameManager() {
    setDelayInfo(1);
    GameManager::init();
}

GameManager::~GameManager() = default;

void GameManager::init() {
    loadCommonArt();
    // Any text but HIGH counts as low, and SetLowGraphic() at once writes the result back as the
    // setting.
    SetLowGraphic(platform::Settings::Instance().getString(lowGraphicKey) != "HIGH");
}

void GameManager::loadCommonArt() {
    graphics->lockAni(mainAni, false);
    // On a later call the old set must be unlocked before it is freed. badgeAni is a second
    // pointer to it and has to follow mainAni, or it would keep the freed set.
    graphics->freeAniData(mainAni, true);
    mainAni = Battle::findOrLoad("common_ui");
    graphics->lockAni(mainAni, true);
    graphics->badgeAni = mainAni;
}

void GameManager::SetLowGraphic(bool low) {
    platform::Settings::Instance().setString(lowGraphicKey, low ? "LOW" : "HIGH");
    UserDataManager::Instance()->lowGraphics = low;
}

Player* GameManager::mainHero() const { return playerManager ? playerManager->mainHero : nullptr; }

// ---- States ----

void GameManager::setState(int newState) {
    const bool decides = newState == BATTLE_LOST || newState == BATTLE_WON;
    // Refused before anything is reset, so a late defeat cannot disturb the timer and canvas of a
    // victory already on show.
    if (decides && decided) return;

    decided = decides;
    state = newState;
    subState = 0;
    stateTimer = 0;
    graphics->resetTouchInfo();
    Battle::hud().resetUiCanvas();
    // Few states play a cut-in on, and each has a pace of its own.
    Battle::hud().breakOffSlowMotion();
    if (map) map->clearFade();

    // Both verdicts return here and so do not reach the reset of the pace below.
    if (state == BATTLE_WON) return enterWon();
    if (state == BATTLE_LOST) return enterLost();
    if (state == BATTLE_HERO_NEXT_WAVE) Battle::hud().wonFlag = true;
    setAnimationSpeed(1);
}

void GameManager::enterWon() {
    Battle::hud().wonFlag = true;
    if (!stage.isType({BATTLE_HERO, BATTLE_INFINITY}))
        KSSound::Instance()->playEffect("missionAccomplished.mp3");
    if (!playerManager) return;

    if (stage.type == BATTLE_HERO) {
        // A hero battle ends with both sides standing still; in the other types the enemies that
        // are left die.
        for (const bool enemySide : {true, false}) {
            for (Player* unit : playerManager->side(enemySide)) Direction::stop(*unit);
        }
        return;
    }
    for (Player* enemy : playerManager->enemies()) {
        // Those already dying are passed over, or their death would start again.
        if (!enemy->isDying()) enemy->setMotion(MOTION_DIE);
    }
}

void GameManager::enterLost() {
    // Nobody paints it to its end now, and a tutorial's lock would leave the keys of the result dead.
    if (DialogueManager::Instance()->isDialogueRunning()) DialogueManager::Instance()->release();
    Battle::hud().setFade(FADE_DIM, 0.7f, 1);
    Battle::hud().wonFlag = false;
    if (stage.type != BATTLE_HERO) KSSound::Instance()->playEffect("missionFailed.mp3");
}

void GameManager::setAnimationSpeed(float factor) {
    // Level 0 gives 1.2 and level 2 gives 1.8; a factor of 0.5 halves either.
    graphics->timeScale = (1.2f + 0.3f * Battle::hud().speedLevel) * factor;
}

// ---- A frame ----

void GameManager::paint() {
    // Loading is painted while map and units are still being made. The other states go through
    // isLoaded(), which asks for the bullets.
    if (state == BATTLE_LOADING) return drawGameLoading();

    // The prologue outlasts its battle.
    if (isLoaded() || state == BATTLE_PROLOGUE_SCENE) paintState();
    LobbyManager::Instance()->drawBroadCasttMessage();
}

void GameManager::paintState() {
    switch (state) {
        case BATTLE_PAUSED: return drawGamePause();
        case BATTLE_NEW_ZOMBIE: return drawGameShowNewZombie();
        case BATTLE_TIP: return drawGameShowTip();
        case BATTLE_AUTO_RELEASE: return drawGameAutoReleasePopup();
        case BATTLE_PROLOGUE_SCENE: return drawGamePrologue();
        case BATTLE_OPENING: return drawGameOpening();
        case BATTLE_READY: return drawGameReady();
        case BATTLE_HERO_WAVE_START: return drawGameHeroModeStart();
        case BATTLE_DIALOGUE: return drawGameDialogue();
        case BATTLE_LOST: return drawGameOver();
        case BATTLE_WON: return drawGameWon();
        case BATTLE_HERO_NEXT_WAVE: return drawGameHeroModeNextWave();
        case BATTLE_BOSS_ENTERS: return drawGameBossGen();
        case BATTLE_INFINITY_START: return drawGameInfinityModeStart();
        case BATTLE_INFINITY_NEXT: return drawGameInfinityModeNext();
        case BATTLE_ITEM_INFO: return drawGameItemInfo();
        case BATTLE_LEVEL_UP:
        case BATTLE_CONTENTS_OPENED: return drawGameLobbyPopup();
        case BATTLE_LAST_WAVE: return drawGameNormalStageEnemyBaseWave();
        case BATTLE_RUNNING: return drawGamePlaying();
        case BATTLE_TUTORIAL: return drawGameTutorial();
    }
}

void GameManager::drawScene(const Scene& scene) {
    // The camera moves before anything is drawn, so that the layers of one frame agree on its
    // position.
    if (scene.camera) map->setMapPos(mainHero());
    map->drawDownLayer();
    drawUnits(scene.bodies);
    if (scene.gauges == Gauges::BelowScenery) playerManager->drawPlayerHP();
    map->drawUpLayer();
    if (scene.gauges == Gauges::OnTop) playerManager->drawPlayerHP();

    bullets->paint();
    effects->paint();
    messages->paint();
    if (scene.missionLine) Battle::hud().drawMessage();
    if (scene.hud) Battle::hud().drawGameUI();
    // These two passes come after the HUD and therefore lie over it, unlike the effects and
    // messages painted above.
    effects->uILayerFXPaint();
    messages->postPaint();
}

void GameManager::drawUnits(bool bodies) {
    // The guild's boss lies even below the lower effects.
    Player* const giant = stage.type == BATTLE_GUILD_BOSS ? playerManager->boss : nullptr;
    if (giant) giant->prePaint();
    effects->downLayerFXPaint();

    // The giant has had its first pass, so it is named here to be told apart from the rest.
    playerManager->prePaint(giant);
    if (bodies) playerManager->paint();
    playerManager->postPaint();
}

void GameManager::drawFrozenScene() {
    const Freeze freeze;
    drawScene({.gauges = Gauges::BelowScenery});
}

void GameManager::drawGamePlaying() {
    // The rule runs before the drawing, so what it changes shows in the same frame.
    procRule();
    drawScene({.missionLine = true});
}

void GameManager::drawGamePause() {
    drawFrozenScene();
    // Drops the buttons that the HUD has just registered in the frozen scene, leaving those of the
    // pause menu drawn next.
    graphics->resetButton();
    Battle::hud().drawGamePause();
}

void GameManager::drawGameDialogue() {
    DialogueManager& dialogue = *DialogueManager::Instance();
    {
        // The block ends the freeze before the dialogue is painted, which needs time to pass. The
        // optional makes the freeze depend on the dialogue.
        std::optional<Freeze> freeze;
        if (dialogue.pauseBattle) freeze.emplace();
        drawGamePlaying();
    }
    dialogue.paint();
}

void GameManager::drawGameTutorial() {
    DialogueManager& dialogue = *DialogueManager::Instance();
    // Only the animations are paused here; unlike under a Freeze, the frame's time keeps running.
    graphics->setAniPause(dialogue.pauseBattle);
    drawGamePlaying();
    graphics->setAniPause(false);

    dialogue.paint();
    // Painting the dialogue can release the battle, and messages would then be null.
    if (!isLoaded()) return;
    if (dialogue.pauseBattle && dialogue.isTutorialRunning(TUTORIAL_FIRST_BATTLE)) messages->paint();
    // One without a continuation may end before its script has led on.
    if (state == BATTLE_TUTORIAL && !dialogue.isDialogueRunning()) doPostActionDialogue();
}

// ---- The end ----

void GameManager::drawGameOver() {
    {
        // Confines the grey to the scene: the guard's block closes before the result is drawn.
        const KSDrawGuard guard(*graphics);
        graphics->setAniShader(AniShader::Gray);
        drawScene({.gauges = Gauges::BelowScenery});
    }
    // Hero battles and the prologue get no result screen from here.
    if (!stage.isType({BATTLE_HERO, BATTLE_PROLOGUE})) Battle::hud().drawGameResult(false);
}

void GameManager::drawGameWon() {
    drawScene({});
    Battle::hud().drawGameResult(true);
    if (DialogueManager::Instance()->isTutorialRunning()) DialogueManager::Instance()->paint();
}

void GameManager::drawGameItemInfo() {
    {
        // The result screen is still drawn, but its buttons stay dead under the popup, whose own
        // are registered after the block.
        const ButtonHold hold;
        drawGameWon();
    }
    // The result screen may have led to another state while it was painted, and the popup would
    // then be out of place.
    if (state == BATTLE_ITEM_INFO) LobbyManager::Instance()->drawSmallItemInfo();
}

void GameManager::drawGameLobbyPopup() {
    {
        const ButtonHold hold;
        drawScene({});
    }
    LobbyManager& lobby = *LobbyManager::Instance();
    state == BATTLE_LEVEL_UP ? lobby.drawAccountLevelup(false) : lobby.drawAccountOpenContents(false);
}

// ---- Touches and keys ----

void GameManager::touchPressEvent(float x, float y, int touchId) {
    constexpr int artilleryButtonRow = 5;
    if (state == BATTLE_RUNNING) return Battle::hud().touchPressButton(x, y, touchId);

    const DialogueManager& dialogue = *DialogueManager::Instance();
    const bool waitsForPlayer = dialogue.state == DialogueManager::TUTORIAL_HIGHLIGHT ||
                                dialogue.state == DialogueManager::TUTORIAL_SCRIPTED;
    if (state != BATTLE_TUTORIAL || !waitsForPlayer) return;

    // Worked out before the first press, since that press may move the dialogue on to another row
    // and change the answer.
    const bool countsTwice =
        dialogue.pauseBattle && dialogue.isTutorialAt(TUTORIAL_ARTILLERY, artilleryButtonRow);
    Battle::hud().touchPressButton(x, y, touchId);
    if (countsTwice) Battle::hud().touchPressButton(x, y, touchId);
}

// Whatever the state: a finger lifted in a pause has begun its walk before.
void GameManager::touchReleaseEvent(float x, float y, int touchId) {
    // A release can come in any state, even while no battle is loaded, and the HUD must not stop
    // heroes that a scene is walking.
    if (isLoaded() && !isScenePlayingHeroes()) Battle::hud().touchReleaseEvent(x, y, touchId);
}

void GameManager::pressKey(platform::Key key) {
    using platform::Key;
    InGameUI& hud = Battle::hud();
    switch (key) {
        case Key::Q: return hud.touchPressArmyButton(0);
        case Key::W: return hud.touchPressArmyButton(1);
        case Key::E: return hud.touchPressArmyButton(2);
        case Key::R: return hud.touchPressArmyButton(3);
        case Key::T: return hud.touchPressArmyButton(4);
        // The skill buttons follow one another from BUTTON_SKILL on, whereas the army buttons
        // count from 0.
        case Key::Digit1: return hud.touchPressSkillButton(InGameUI::BUTTON_SKILL);
        case Key::Digit2: return hud.touchPressSkillButton(InGameUI::BUTTON_SKILL + 1);
        case Key::Digit3: return hud.touchPressSkillButton(InGameUI::BUTTON_SKILL + 2);
        case Key::Left: return hud.walkHero(true);
        case Key::Right: return hud.walkHero(false);
        default: return;
    }
}

void GameManager::releaseKey() {
    // During a scene that walks the heroes, lifting a key would otherwise break off the scene's
    // own walk.
    if (!isScenePlayingHeroes()) Battle::hud().stopHero();
}

// These walk them, and have ended what the player began.
bool GameManager::isScenePlayingHeroes() const {
    // A new state whose scene walks the heroes belongs in this list, or a lifted finger or key
    // will stop them on the way.
    switch (state) {
        case BATTLE_PROLOGUE_SCENE:
        case BATTLE_HERO_WAVE_START:
        case BATTLE_HERO_NEXT_WAVE:
        case BATTLE_INFINITY_START:
        case BATTLE_INFINITY_NEXT: return true;
        default: return false;
    }
}

void GameManager::touchMoveEvent(float x, float y, int touchId) {
    // Holds for BATTLE_RUNNING and BATTLE_TUTORIAL, the two highest states.
    if (isPlaying()) Battle::hud().touchMoveEvent(x, y, touchId);
}

// ---- Drawing for others ----

bool GameManager::drawAni(KSAnimationInfo* set, Vec2 place, int row, KSTicker* ticker, bool visible) {
    // With a screen 1280 wide, sounds are heard from x = -200 to 1480; farther out the row is
    // still drawn and its ticker handed on, but silently.
    const bool isNear = place.x > -hearingMargin && place.x < graphics->screenWidth + hearingMargin;
    // Asked before the draw, which moves the ticker on. In a pause a frame that has just begun
    // would otherwise repeat its sound on each paint.
    if (isNear && ticker->main.newFrame && !graphics->getAniPause())
        Battle::playSound(graphics->getFrameInfo(set, row, ticker->main.frame, FRAME_SOUND));
    return graphics->drawAni(set, place, row, ticker, visible);
}
