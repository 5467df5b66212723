/*
 * Decides which screen or overlay the lobby shows, paints it and passes touches on. setState()
 * enters a state and empties statesBeneath, the pile of covered states, while openOverlay() and
 * closeOverlay() push and pop it and leave currentScreen as it is. The bottom of the pile is the
 * screen that everything else lies over. paint() draws the current state first, then the messages
 * and the dialogue. release() retires the screens but keeps the objects until
 * deleteReleasedScreens().
 */
#include "Classes/Game/Lobby/LobbyManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Heroes/LobbyVehicleSelect.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Modes/Screens/LobbyBossDungeonBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "app/GameCanvas.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "platform/widgets/WebView.h"

namespace {

// How a screen comes out of the dark.
constexpr float startDim = 0.7f;
constexpr float undimSpeed = 4;

// States that lie over a screen. Nothing starts when they are entered.
constexpr int overlayStates[] = {
    LOBBY_SHOP,
    LOBBY_EVENT,
    LOBBY_PACKAGE_GOODS,
    LOBBY_WEEK_ATTENDANCE,
    LOBBY_OPTION,
    LOBBY_INVENTORY,
    LOBBY_UNIVERSAL_CELL,
    LOBBY_SKILL_INFO,
    LOBBY_ITEM_INFO,
    LOBBY_SMALL_ITEM_INFO,
    LOBBY_MAIL,
    LOBBY_QUEST,
    LOBBY_GUIDE_QUEST,
    LOBBY_LEVEL_UP,
    LOBBY_CONTENTS_OPENED,
    LOBBY_FINISH_COUNT,
    LOBBY_TIP,
    LOBBY_ATTENDANCE,
    LOBBY_SWEEP,
    LOBBY_PLAY_COUNT_RESET,
};

// For these states enterScreen() does nothing, so the former screen stays the current one.
bool isOverlay(int state) { return std::ranges::find(overlayStates, state) != std::end(overlayStates); }

// from is the state just left, which may be a popup: the world map entered from a popup over the
// home base does not fade in. startScreen() relies on the answer too, and takes up the last shown
// hero or unit only where nothing fades.
bool fadesIn(int state, int from) {
    switch (state) {
        case LOBBY_HOME:
        case LOBBY_COMMANDER:
        case LOBBY_GOLD_STORAGE:
        case LOBBY_GUILD_SEARCH:
        case LOBBY_CAMP_MISSION: return true;
        case LOBBY_WORLD_MAP: return from == LOBBY_HOME;
        case LOBBY_HEROES:
        case LOBBY_UNITS: return from == LOBBY_HOME || from == LOBBY_WORLD_MAP;
        default: return false;
    }
}

// Paints a covered screen whose buttons must not react. The former hold is put back instead of
// simply released, so that calls can be nested.
void paintWithoutButtons(KSUICanvas* screen) {
    if (!screen) return;
    KSGraphics& graphics = *screen->graphics;
    const bool wereHeld = graphics.areButtonsHeld();
    graphics.buttonHold(true);
    screen->paint();
    graphics.buttonHold(wereHeld);
}

}  // namespace

LobbyManager* LobbyManager::Instance() {
    // A plain pointer, set before start() runs, lets a nested call return the unfinished lobby.
    // With start() inside the initializer of the static, such a call would enter that initializer
    // again, which is undefined.
    static LobbyManager* instance = nullptr;
    if (instance) return instance;

    // The title and the tables ask for the lobby while it starts.
    instance = new LobbyManager;
    instance->start();
    return instance;
}

LobbyManager::LobbyManager() = default;

LobbyManager::~LobbyManager() = default;

void LobbyManager::start() {
    graphics->timeScale = 1;
    loadingAni = graphics->loadAniData("loading", graphics->aniScale, true, false, true);
    // freeLobbyAnimations() releases the animations but keeps this pointer, hence the lock.
    graphics->lockAni(loadingAni, true);
    PopupManager::Instance()->setLockRule(
        [](bool wereLocked) { return DialogueManager::Instance()->locksButtonsAfterPopup(wereLocked); });
    DesignTables::loadExcelData();
    setState(LOBBY_TITLE, false);
}

// ---- States ----

void LobbyManager::setState(int newState, bool keepPrev) {
    // After release() the state can still be LOBBY_TITLE although the title screen is gone. Then
    // the same state has to be entered again, to make a new one.
    const bool titleIsGone = newState == LOBBY_TITLE && !screen<LobbyTitle>();
    if (newState == state && !titleIsGone) return;
    // Leaves before anything is reset: events go on top of the pile, and keepPrev plays no part.
    if (newState == LOBBY_EVENT) return doShowEvents();

    // Whoever wants a state to follow the loading has to set it after this call, or it is lost
    // here.
    stateAfterLoading = -1;
    graphics->reSetClip();
    if (newState == LOBBY_TITLE) {
        forgetRecords();
        if (titleIsGone) makeScreen<LobbyTitle>();
    }
    // Touches go to currentScreen, so without one the screen that was left no longer gets them.
    if (newState == LOBBY_LOADING) currentScreen = nullptr;
    if (auto* const guilds = screen<LobbyGuildManager>()) guilds->totalRemoveEditBox();
    // Has to come before the pile is emptied and state changes, because it reads both to learn
    // where the player comes from.
    enterScreen(newState, keepPrev);

    statesBeneath.clear();
    state = newState;
    subState = 0;
    popupIndex = 0;
    chatEditBoxProc();
    graphics->resetTouchInfo();
    graphics->releaseAllParticleEmitter();
}

void LobbyManager::enterScreen(int newState, bool keepPrev) {
    // Overlays and states without a screen of their own leave currentScreen, the return states and
    // the fade untouched.
    KSUICanvas* const next = isOverlay(newState) ? nullptr : screens[newState].get();
    if (!next) return;

    currentScreen = next;
    // The screen at the bottom, not the popup over it: from LOBBY_ITEM_INFO above LOBBY_UNITS this
    // is LOBBY_UNITS, while startScreen() and fadesIn() are given LOBBY_ITEM_INFO.
    const int from = screenState();
    // Whoever comes from a popup over a screen starts anew: it may lead to another chapter or hero.
    startScreen(newState, state);
    // A way from the screen to itself, through a popup over it, is no way back.
    if (keepPrev && from != newState) next->returnState = from;
    // The home base is where all ways back end.
    const bool comesFromLoading = from == LOBBY_TITLE || from == LOBBY_LOADING;
    // Read after returnState may have been set above, so a guild entered straight from the search
    // leads home and not back to the search.
    const bool comesFromSearch = newState == LOBBY_GUILD_MAIN && next->returnState == LOBBY_GUILD_SEARCH;
    if (newState == LOBBY_HOME || comesFromLoading || comesFromSearch) next->returnState = LOBBY_HOME;
    if (!fadesIn(newState, state)) return;
    next->resetFade(FADE_DIM, startDim);
    next->setFade(FADE_UNDIM, 0, undimSpeed);
}

// Screens of heroes and units start with the record that the player has just seen.
void LobbyManager::startScreen(int newState, int from) {
    // This and the scroll and selection below are read before init(), so that whatever it changes
    // cannot spoil what is restored afterwards.
    PlayerInfo* const shown = selectedHero;
    KSUICanvas& next = *screens[newState];
    const SCROLL scroll = next.scroll;
    const int selection = next.selection;
    const bool fromModeSelect = from == LOBBY_MODE_SELECT;

    // Coming back from the mode selection, the stage selection goes on as it was left.
    if (newState != LOBBY_STAGE_SELECT || !fromModeSelect) next.init();
    if (newState == LOBBY_STAGE_SELECT) {
        if (!fromModeSelect) {
            restartRepeatCountdown();
            autoRepeatArmed = true;
        }
        // A list that would return to one of the two selection states leads home from now on. The
        // loop ends at the first such list, heroes before units.
        for (KSUICanvas* const list : {screens[LOBBY_HEROES].get(), screens[LOBBY_UNITS].get()}) {
            if (!list || (list->returnState != LOBBY_HERO_SELECT && list->returnState != LOBBY_UNIT_SELECT))
                continue;
            list->returnState = LOBBY_HOME;
            break;
        }
    } else if (newState == LOBBY_VEHICLE_SELECT && !fromModeSelect) {
        screen<LobbyVehicleSelect>()->resume(shown, selection, scroll.target);
    } else if ((newState == LOBBY_HEROES || newState == LOBBY_UNITS) && !fadesIn(newState, from)) {
        // Reached only without a fade, for example from a popup. From the home base or the world
        // map these screens start afresh.
        if (newState == LOBBY_HEROES) screen<LobbyHeroManager>()->setHeroInfo(shown);
        if (newState == LOBBY_UNITS) screen<LobbyUnitManager>()->setUnitInfo(shown);
        // At the first visit there is no position to go back to.
        if (scroll.itemCount > 0) static_cast<LobbyRoster&>(next).scrollTo(scroll.target);
    }
}

// Goes back to a screen as it was left: no init(), no fade, and its returnState stays.
void LobbyManager::resumeScreen(int screen) {
    currentScreen = screens[screen].get();
    statesBeneath.clear();
    state = screen;
}

// The events lie over the current screen, however they are entered.
void LobbyManager::doShowEvents() {
    auto* const events = screen<LobbyEventManager>();
    if (!events) return;
    events->init(false);
    openOverlay(LOBBY_EVENT);
}

// ---- Overlays ----

void LobbyManager::openOverlay(int overlay) {
    // Opened once more from what lies over it, it is only uncovered.
    const auto open = std::ranges::find(statesBeneath, overlay);
    // With home, shop and item info beneath, opening the shop again leaves only home beneath it.
    // Pushing it a second time would make the way back run in a circle.
    if (open != statesBeneath.end()) {
        statesBeneath.erase(open, statesBeneath.end());
    } else if (overlay != state) {
        // An overlay that is already on top is not pushed, or it would lie beneath itself.
        statesBeneath.push_back(state);
    }
    state = overlay;
}

void LobbyManager::closeOverlay() {
    // Read before the pop, since the return state is the last entry of the pile. With an empty
    // pile the state stays as it is.
    state = overlayReturnState();
    if (!statesBeneath.empty()) statesBeneath.pop_back();
    reopenInfoPopup();
}

// With home and shop beneath an item info, closing leads to the shop, while screenState() gives
// home.
int LobbyManager::overlayReturnState() const { return statesBeneath.empty() ? state : statesBeneath.back(); }

int LobbyManager::screenState() const { return statesBeneath.empty() ? state : statesBeneath.front(); }

// ---- Frames ----

void LobbyManager::paint() {
    DialogueManager* const dialogue = DialogueManager::Instance();
    // A function and not a stored value, because painting the state can finish a step or end the
    // tutorial. It is asked before and again after.
    const auto waitsForLobby = [&] { return dialogue->isTutorialRunning() && dialogue->isStepComplete(); };

    // Faces stay in the layer: they show in the frames that draw them.
    face.hide();
    dialogue->hideFace();
    if (auto* const shop = screen<LobbyShopManager>()) shop->hideTrader();
    if (auto* const dungeon = screen<LobbyBossDungeonBattleManager>()) dungeon->hideSkeleton();
    // Off while the lobby is painted, so that any button can be pressed between two steps. It is
    // on again below, because the dialogue is painted only in tutorial mode.
    if (waitsForLobby()) graphics->tutorialMode = false;
    paintState();
    if (state != LOBBY_TITLE && state != LOBBY_LOADING) {
        drawMessage();
        drawQuestMessage();
        drawBroadCasttMessage();
    }
    if (waitsForLobby()) graphics->tutorialMode = true;
    if (graphics->tutorialMode && GameCanvas::Instance()->gameState() == GameState::Lobby) dialogue->paint();

    // A page lies over everything, so nobody could answer a popup beneath it.
    const bool showsMessage = PopupManager::Instance()->isVisible();
    if (webView) webView->setVisible(!showsMessage);
    auto* const guilds = screen<LobbyGuildManager>();
    // The boxes belong to the guild screens and show only while no overlay and no popup covers
    // them.
    if (guilds && (screenState() == LOBBY_GUILD_SEARCH || screenState() == LOBBY_GUILD_MAIN))
        guilds->showEditBoxes(!showsMessage && state == screenState());
}

void LobbyManager::paintState() {
    // Small overlays are drawn by the lobby itself, all other states by their screens. A state
    // whose screen does not exist draws nothing.
    switch (state) {
        case LOBBY_LOADING: return drawStateLoading();
        case LOBBY_SKILL_INFO: return drawSkillInfo();
        case LOBBY_ITEM_INFO: return drawItemInfo();
        case LOBBY_SMALL_ITEM_INFO: return drawSmallItemInfo();
        case LOBBY_LEVEL_UP: return drawAccountLevelup(true);
        case LOBBY_CONTENTS_OPENED: return drawAccountOpenContents(true);
        case LOBBY_FINISH_COUNT: return drawResetFinishCount();
        case LOBBY_TIP: return drawShowTip();
        case LOBBY_ATTENDANCE: return drawAttendance();
        case LOBBY_SWEEP: return drawSweepBattle();
        case LOBBY_PLAY_COUNT_RESET: return drawResetStagePlayCount();
        default:
            if (screens[state]) screens[state]->paint();
    }
}

// currentScreen is still the covered screen while overlays are open, so they can paint it as their
// background.
void LobbyManager::paintScreenBeneath() { paintWithoutButtons(currentScreen); }

void LobbyManager::paintScreen(int screen) { paintWithoutButtons(screens[screen].get()); }

bool LobbyManager::isUncovered(int screen) const {
    return state == screen && !PopupManager::Instance()->isVisible();
}

// Touches go to the screen at the bottom, whichever overlay is open.
void LobbyManager::touchPressEvent(float x, float y, int touchId) {
    if (currentScreen) currentScreen->touchPressEvent(x, y, touchId);
}

void LobbyManager::touchReleaseEvent(float x, float y, int touchId) {
    if (currentScreen) currentScreen->touchReleaseEvent(x, y, touchId);
}

void LobbyManager::touchMoveEvent(float x, float y, int touchId) {
    if (currentScreen) currentScreen->touchMoveEvent(x, y, touchId);
}

// ---- The end of the screens ----

void LobbyManager::release() {
    for (std::unique_ptr<KSUICanvas>& screen : screens) {
        if (!screen) continue;
        screen->release();
        // Moved, not destroyed: code still running in a screen keeps a living object until
        // deleteReleasedScreens(). The empty slot already makes the lobby treat the screen as
        // gone.
        releasedScreens.push_back(std::move(screen));
    }
    currentScreen = nullptr;
    statesBeneath.clear();
    // These belong to the screens that are gone.
    rewardCloseAction = levelUpCloseAction = openContentsCloseAction = nullptr;
    skillLevelUp = nullptr;
    IAPManager::Instance()->forgetScreens();
    // Buttons and the back action can hold calls into the released screens, so they go as well.
    graphics->resetButton();
    graphics->backButtonAction = nullptr;
    WebViewClose();
    chatInit();
    releaseHeroInfo();
    freeLobbyAnimations();
}

void LobbyManager::freeLobbyAnimations() {
    // The pointers are cleared along with the animations they point to. loadingAni is left out
    // because start() has locked it.
    mainMenuAni = loadingSceneAni = msgAni = contentHeroAni = tipAni = nullptr;
    graphics->releaseAllAnimation();
}

// Goes further than release(): sound effects and the faces are freed too.
void LobbyManager::releaseLobbyRes() {
    KSSound::Instance()->freeAllEffect();
    release();
    DialogueManager::Instance()->removeFace();
    releaseFaceAni();
}

// Must not be called from within a released screen, since this destroys it.
void LobbyManager::deleteReleasedScreens() { releasedScreens.clear(); }

// Clears pointers into the account's records before these go away. Each screen is checked, as it
// may not exist.
void LobbyManager::forgetRecords() {
    selectedHero = nullptr;
    pendingSummonRecord = nullptr;
    shownSkill = nullptr;
    setEventIncExp(nullptr);
    setEventIncGold(nullptr);
    if (auto* const commander = screen<LobbyCommanderManager>()) commander->selectedObject = nullptr;
    if (auto* const missions = screen<LobbyCampMissionManager>()) missions->selectedMission = nullptr;
    if (auto* const units = screen<LobbyUnitManager>()) units->forgetRecords();
    if (auto* const heroes = screen<LobbyHeroManager>()) heroes->forgetRecords();
}

void LobbyManager::takeNewRecords() {
    // What it has lent and pointed at is gone.
    DialogueManager* const dialogue = DialogueManager::Instance();
    // Only a tutorial is ended here; a plain dialogue goes on.
    if (dialogue->isTutorialRunning()) dialogue->release();
    // The building chosen at home is one of the old records.
    if (auto* const home = screen<LobbyMain>()) home->setBuidingInfo(nullptr);
    // Only its start chooses a leader.
    if (screenState() == LOBBY_WARIGARI) currentScreen->init();
}
