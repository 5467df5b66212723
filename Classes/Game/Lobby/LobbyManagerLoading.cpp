/*
 * Takes the lobby from a cleared start to its first screen, one small step a frame, behind a
 * picture with a bar and tips. drawStateLoading draws the progress, lets procLoadingStep do the
 * work of the current subState and counts on. Step 0 brings the loading screen, step 2 the music
 * and the top bar, the even steps from 4 on the art sets. At lastStep the screens are built,
 * enterAfterLoading picks the one to show, and the loading art is freed.
 */
#include <array>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildBossBattleManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildBossSupportManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildDungeonManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMissionManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildOccupationManager.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyHeroSelect.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Heroes/LobbyUniversalCell.h"
#include "Classes/Game/Heroes/LobbyVehicleSelect.h"
#include "Classes/Game/Home/LobbyGoldStorage.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Home/LobbyOption.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyBattleMode.h"
#include "Classes/Game/Modes/Screens/LobbyBossDungeonBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "Classes/Game/Modes/Screens/LobbyHeroBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyInfinityBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyModeSelect.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "Classes/Game/Modes/Screens/LobbyWarigariBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyWorldBossBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyWorldMap.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyGuideQuestManager.h"
#include "Classes/Game/Shop/LobbyInven.h"
#include "Classes/Game/Shop/LobbyMail.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "Classes/Game/Shop/LobbyPackageGoods.h"
#include "Classes/Game/Shop/LobbyQuestManager.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "Classes/Game/Shop/LobbyWeekAttendance.h"
#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"

namespace {

// The "loading" animation.
enum LoadingArt {
    ROW_LOADING = 1,
    ROW_PROGRESS = 3,
    ROW_NET_LOADING = 5,
    FRAME_BAR = 0,
    FRAME_TIPS = 1,
    OBJECT_BAR_BACK = 0,
    OBJECT_BAR_FILL = 1,
    OBJECT_PERCENT = 2,
};

constexpr int scenes = 4;
constexpr float narrowSceneSize = 0.9f;

// One step a frame, every second one with work to do, so that the bar moves.
constexpr int firstSetStep = 4;
// The eleven sets take the even steps 4 to 24, which leaves 26 free for finishLoading. With
// another set in the list this must grow by 2, or that set's step would be the last one and the
// set would not be loaded.
constexpr int lastStep = 26;
constexpr std::array lobbySets = {"lobby", "worldmap",   "mode",         "manage", "upgrade", "store",
                                  "raid",  "laboratory", "event_banner", "scene",  "guild"};

// A 16:9 screen has 1.78 and keeps the bar as drawn; a 2:1 screen is past the limit and gets the
// wider one.
constexpr float longScreen = 1.8f;  // width / height
constexpr float longScreenBar = 1.3f;
constexpr int rowTopBar = 2;

constexpr float stageDelay = 0.2f;  // seconds

bool needsGuild(int state) {
    return state == LOBBY_GUILD_MAIN || state == LOBBY_GUILD_DUNGEON || state == LOBBY_GUILD_BOSS;
}

}  // namespace

void LobbyManager::drawLoading() { graphics->drawAniCenter(loadingAni, ROW_LOADING, &loadingTicker); }

void LobbyManager::drawNetLoading() {
    graphics->drawAni(loadingAni, graphics->screenWidth, graphics->screenHeight, ROW_NET_LOADING,
                      &netLoadingTicker);
}

// Draws first and works afterwards, so a frame shows the steps already done: at subState 4 it
// reads 15%, and then the first set is loaded. Step 0 draws nothing because its own work brings
// the picture.
void LobbyManager::drawStateLoading() {
    if (subState > 0) drawLoadingScreen(subState, lastStep);
    if (subState == lastStep) return finishLoading();
    procLoadingStep();
    ++subState;
}

void LobbyManager::loadLoadingScreen() {
    const int scene = KSRandomUtility::getRandomIntValue(1, scenes);
    loadingSceneAni = loadSet("loading_scene" + std::to_string(scene));
    chooseLoadingTips();
}

void LobbyManager::freeLoadingScreen() {
    graphics->freeAniData(loadingSceneAni, false);
    loadingSceneAni = nullptr;
}

void LobbyManager::drawLoadingScreen(int step, int steps) {
    graphics->setAniSize(graphics->isNarrow ? narrowSceneSize : 1);
    graphics->drawAniOneFrameCenter(loadingSceneAni, 0, 0, nullptr);
    graphics->setAniSize(1);

    graphics->drawAniOneObjCenter(loadingAni, ROW_PROGRESS, FRAME_BAR, OBJECT_BAR_BACK, nullptr);
    // The clip cuts the fill to the share done, 0.5 at step 13 of 26. It is lifted again before
    // the percentage and the tips, which could otherwise be cut off as well.
    graphics->setGaugeClip(loadingAni, ROW_PROGRESS, FRAME_BAR, graphics->screenCentre,
                           static_cast<float>(step) / steps);
    graphics->drawAniOneObjCenter(loadingAni, ROW_PROGRESS, FRAME_BAR, OBJECT_BAR_FILL, nullptr);
    graphics->reSetClip();
    graphics->drawAniOneObjStrCenter(loadingAni, ROW_PROGRESS, FRAME_BAR, OBJECT_PERCENT,
                                     std::to_string(step * 100 / steps) + "%", nullptr);
    for (size_t i = 0; i < loadingTips.size(); ++i)
        graphics->setObjStr(loadingAni, ROW_PROGRESS, FRAME_TIPS, static_cast<int>(i), loadingTips[i]);
    graphics->drawAniOneFrameCenter(loadingAni, ROW_PROGRESS, FRAME_TIPS, nullptr);
}

void LobbyManager::procLoadingStep() {
    if (subState == 0) {
        // What an earlier screen may have left behind is cleared before anything new is loaded: a
        // changed time scale, particles, a clip and sound effects.
        graphics->timeScale = 1;
        graphics->releaseAllParticleEmitter();
        graphics->reSetClip();
        KSSound::Instance()->freeAllEffect();
        loadLoadingScreen();
    } else if (subState == 2) {
        KSSound::Instance()->playMusic("bg3.mp3", true);
        // drawQuestMessage holds its messages back until this has set mainMenuAni.
        loadTopBar();
        resetMessage();
    } else if (subState >= firstSetStep && subState % 2 == 0) {
        // Step 4 gives index 0 and step 24 index 10, the last. The result is dropped here, since a
        // set can be had by name later, as drawEventStageIncExpIncGold does with findAnimation.
        loadSet(lobbySets[(subState - firstSetStep) / 2]);
    }
}

KSAnimationInfo* LobbyManager::loadSet(const std::string& name) {
    return graphics->loadAniData(name, graphics->aniScale, true, false, true);
}

void LobbyManager::chooseLoadingTips() {
    const KSExcel tips("string_loading_tip_" + graphics->language());
    // Without rows for the language the tips stay as they were, and randomBelow is not asked for a
    // row out of none.
    if (tips.rowCount() == 0) return;
    // Each tip is drawn on its own, so the same one can come up twice.
    for (std::string& tip : loadingTips) tip = tips.getString(randomBelow(tips.rowCount()));
}

void LobbyManager::loadTopBar() {
    mainMenuAni = loadSet("common_mainmenu");
    if (!mainMenuAni || graphics->screenWidth / graphics->screenHeight <= longScreen) return;
    // The factor goes into the loaded data itself, so a second pass over the same data would widen
    // the bar once more, to 1.69 times.
    if (KSAniObjInfo* const bar = mainMenuAni->objectAt(rowTopBar, 0, 0)) bar->base.scaleX *= longScreenBar;
}

// ---- The last step ----

void LobbyManager::finishLoading() {
    // The screens have to exist before a state is entered, because enterAfterLoading goes straight
    // to them through screen<> and currentScreen.
    makeScreens<LobbyStageSelect, LobbyWorldMap, LobbyModeSelect, LobbyHeroSelect, LobbyUnitSelect,
                LobbyVehicleSelect, LobbyHeroManager, LobbyUnitManager, LobbyGuildManager,
                LobbyCommanderManager, LobbyWorldBossBattleManager, LobbyHeroBattleManager, LobbyMain,
                LobbyCampBattleManager, LobbyBossDungeonBattleManager, LobbyWarigariBattleManager,
                LobbyInfinityBattleManager, LobbyBattleMode, LobbyShopManager, LobbyNewShopManager,
                LobbyInven, LobbyUniversalCell, LobbyOption, LobbyGuideQuestManager, LobbyQuestManager,
                LobbyMail, LobbyGoldStorage, LobbyCampMissionManager, LobbyEventManager, LobbyPackageGoods,
                LobbyWeekAttendance, LobbyGuildDungeonManager, LobbyGuildOccupationManager, LobbyGuildMain,
                LobbyGuildMissionManager, LobbyGuildBossBattleManager, LobbyGuildBossSupportManager>();

    enterAfterLoading(stateAfterLoading);
    // Cleared after enterAfterLoading has read it, so that it holds for one return.
    focusStageOnReturn = false;
    if (!newChapter) pendingTutorial = -1;
    UserDataManager::Instance()->checkUpgrade();
    freeLoadingScreen();
}

void LobbyManager::enterAfterLoading(int wanted) {
    // The battle may have cost the player his guild.
    const bool lacksGuild = needsGuild(wanted) && !UserDataManager::Instance()->guild.ownMember;
    const bool toHome = wanted < 0 || wanted == LOBBY_HOME || lacksGuild;
    if (toHome) return setState(LOBBY_HOME, true);

    state = LOBBY_HOME;  // where the screen's way back leads
    setState(wanted, true);
    if (wanted == LOBBY_STAGE_SELECT)
        focusStageOnReturn ? focusCurrentStage() : screen<LobbyStageSelect>()->setHeroPos();
    // The way back from these two leads to the guild's main screen instead of home. It is set
    // after setState, when currentScreen is already the wanted screen.
    if (wanted == LOBBY_GUILD_DUNGEON || wanted == LOBBY_GUILD_BOSS)
        currentScreen->returnState = LOBBY_GUILD_MAIN;
}

// Also called by doButtonGoStage. The stage screen must exist, and the account's chapter and its
// currentStage must be set beforehand, since the stage to select is read from there.
void LobbyManager::focusCurrentStage() {
    auto* const stages = screen<LobbyStageSelect>();
    stages->zoom = stages->targetZoom = LobbyStageSelect::usualZoom;
    stages->doButtonStageSelect(UserDataManager::Instance()->getNowChapter()->currentStage);
    stages->stateTimer = stageDelay;
}
