/*
 * Runs the home base: init resets the screen and decides which news comes first, and paint draws
 * one frame and then acts on subState. The buttons of the map and the menus work in MAIN_NORMAL
 * with no building popup open. A running tutorial holds back notices, invasion, events and the
 * report of an attack on the camp. That report hides the menus, plays a story, moves on to the
 * camp's history and ends in endDefenceReport, after which the base fades in.
 */
#include "Classes/Game/Home/LobbyMain.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/LobbyOption.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "Classes/Game/Sdk/NaverCafe.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "net/NetworkManager.h"

namespace {

// "common_mainmenu".
enum MainMenuArt {
    ROW_BAR = 2,
    FRAME_PANEL_TOUCH = 2,
    ROW_ACCOUNT = 14,
    FRAME_ACCOUNT = 0,
    OBJECT_NAME = 1,
    OBJECT_FACE = 2,
    OBJECT_GRADE = 3,
    OBJECT_LEVEL = 4,
    FRAME_EXPERIENCE = 2,
};

constexpr Vec2 accountPlace{200, 40};
constexpr float faceSize = 0.9f;

constexpr int attackStory = 242;
constexpr int firstGuideQuest = 0;

}  // namespace

LobbyMain::LobbyMain()
    : account(UserDataManager::Instance()),
      lobbyAni(graphics->findAnimation("lobby")),
      mainMenuAni(graphics->findAnimation("common_mainmenu")),
      commandAni(graphics->loadAniData("command", graphics->aniScale, true, false, true)),
      modeAni(graphics->findAnimation("mode")) {
    for (size_t i = 0; i < buildings.size(); i++) buildings[i].index = static_cast<int>(i);
}

LobbyMain::~LobbyMain() { LobbyMain::release(); }

void LobbyMain::release() {
    removeAllMoneyEffect();
    releaseInvasion();
    modeAni = nullptr;
    // The one animation freed here, because this screen loaded it itself; those obtained through
    // findAnimation are merely let go.
    graphics->freeAniData(commandAni, false);
    commandAni = lobbyAni = mainMenuAni = nullptr;
}

// ---- On the way in ----

void LobbyMain::init() {
    LobbyManager* const lobby = LobbyManager::Instance();
    notificationCooldown = 0;
    initEffects();
    upgradeList.init();
    harvestList.init();
    lobby->eventLineTimer = 0;
    lobby->eventLinePhase = 0;
    graphics->releaseAllParticleEmitter();
    graphics->reSetClip();
    resetTicker();
    lobby->releaseHeroInfo();
    // Has to come before startNews, which goes on to the invasion and the events only if the state
    // is still normal after the notices.
    subState = MAIN_NORMAL;
    menuAlpha = 1;
    moreMenuOpen = false;
    isAttacked = false;
    releaseInvasion();

    account->checkResetChargeContentsTime();
    account->checkUpgrade();
    startNews();
    initBuilding();
    placeCampTowers();
    checkGuideBuilding();
    // After startNews, which may drop the report for a tutorial or put up a notice that comes
    // first.
    startDefenceReport();
    for (const eShopKind shop : {SHOP_SUPPLY, SHOP_JEWEL_EVENT})
        account->setEventShopOpen(shop, account->shops[shop].open);
    for (KSTicker& ticker : eventShopTickers) ticker.reset(-1);
    if (account->getTutorialFinish(TUTORIAL_EVOLUTION)) account->doGuideQuestComplete(firstGuideQuest);
}

// A tutorial keeps all other news back.
void LobbyMain::startNews() {
    const DialogueManager* const dialogue = DialogueManager::Instance();
    if (!dialogue->isTutorialRunning()) account->checkTutorial(true);
    // Asked again because checkTutorial may just have started one. Clearing newRecord then drops
    // the report of the attack as well.
    if (dialogue->isTutorialRunning()) {
        account->campBattle.newRecord = false;
        return;
    }
    scanNotices();
    if (subState != MAIN_NORMAL) return;

    rollInvasion();
    if (auto* const events = LobbyManager::Instance()->screen<LobbyEventManager>())
        events->setCurrEventPopupIdx();
}

// The camp has been attacked: a story tells of it over the burning base. A notice comes first.
void LobbyMain::startDefenceReport() {
    if (!account->campBattle.newRecord || subState == MAIN_NOTICE) return;

    isAttacked = true;
    // The report takes the place of an invasion that was rolled a moment ago, so the two never run
    // together.
    invasionDue = false;
    subState = MAIN_NORMAL;
    menuAlpha = 0;
    DialogueManager* const dialogue = DialogueManager::Instance();
    dialogue->init(attackStory, false);
    // Looks the screen up when the story ends instead of capturing this, as the home screen may be
    // gone by then.
    dialogue->setPostAction([] {
        auto* const home = LobbyManager::Instance()->screen<LobbyMain>();
        if (home) home->doButtonFinishAttackDialoge();
    });
    graphics->tutorialMode = true;
}

void LobbyMain::doButtonFinishAttackDialoge() {
    subState = MAIN_HISTORY;
    if (auto* const camps = LobbyManager::Instance()->screen<LobbyCampBattleManager>())
        camps->doButtonHistory();
}

void LobbyMain::endDefenceReport() {
    // isAttacked must be cleared along with the record: while it is set, isOverrun keeps the menus
    // from being drawn and openEvent opens nothing.
    account->campBattle.newRecord = isAttacked = false;
    subState = MAIN_FADE_IN;
    menuAlpha = 0;
}

// These two defend the camp as soon as the player has them.
void LobbyMain::placeCampTowers() {
    NormalBattleInfo& deck = account->stageDeck;
    bool changed = false;
    for (const auto& [slot, code] : {std::pair{1, OBJECT_BASE_TOWER1}, {0, OBJECT_BASE_TOWER2}}) {
        PlayerInfo* const tower = account->findUnit(code);
        // A tower that is already in its slot is passed over, so on later visits nothing has
        // changed and no request is sent.
        if (!tower || tower->get(PLAYER_OWNED) == 0 || deck.towers[slot] == tower) continue;
        deck.towers[slot] = tower;
        changed = true;
    }
    if (!changed) return;

    deck.checkChangeSlotTower();  // the server is told right here
    NetworkManager* const network = NetworkManager::Instance();
    network->SendCampBattlBaseUnitDeckChangedRequest(deck);
    network->setPostAction(nullptr);
}

// ---- The frame ----

void LobbyMain::paint() {
    // Runs on under a notice too, and may fall below 0.
    notificationCooldown -= graphics->frameTime;
    if (subState == MAIN_NOTICE) return drawPopupNotice();
    drawLobbyMain();
    procSubState();
    procGuideQuestMove();
}

// Tutorials know the buttons by their order: the top bar's, one for each building, then the menus'.
void LobbyMain::drawLobbyMain() {
    LobbyManager* const lobby = LobbyManager::Instance();
    const bool active = subState == MAIN_NORMAL && !isBuildingPopupOpen();
    const float scale = graphics->aniScale;
    graphics->resetButton();
    // The top bar's buttons are registered ahead of the buildings', to keep the order that
    // tutorials count on. Its picture is drawn after the map, so that it lies over the buildings.
    lobby->drawLobbyHeaderButton(active, false);
    drawBuilding(active);

    lobby->drawLobbyHeader(false, "");
    drawAccountInfo(accountPlace * scale);
    if (!isOverrun()) {
        // The block confines menuAlpha to the menus; the guard ends before the fade and the popup
        // are drawn.
        const KSDrawGuard guard(*graphics);
        graphics->setAlphaF(menuAlpha);
        drawHeroMenu(active);
        drawBattleMenu(active);
        drawOptionMenu(active);
        drawEventMenu(active);
        drawUpgradeInfo(active);
        drawGuideBuilding(active);
        lobby->drawEventStageIncExpIncGold();
    }
    drawFade();
    graphics->drawEmptyButton(
        mainMenuAni, ROW_BAR, FRAME_PANEL_TOUCH, {0, 0}, [this](int) { doShowAccountInfo(); }, active);
    procBuildingPopup();
    drawEffects();
}

void LobbyMain::procSubState() {
    // MAIN_NORMAL and MAIN_EVENT both reach the default, so an event can open from the bare base
    // or follow one that has closed. MAIN_FADE_IN does nothing here except keep events back, and
    // for MAIN_NOTICE paint returns earlier.
    switch (subState) {
        case MAIN_TO_BUILDING: return procMoveToBuilding();
        case MAIN_HISTORY:
            if (auto* const camps = LobbyManager::Instance()->screen<LobbyCampBattleManager>())
                camps->drawHistory(true);
            return;
        case MAIN_RANKING: return drawRanking();
        case MAIN_PUSH_REWARD: return LobbyManager::Instance()->drawRewadCanvas();
        case MAIN_INVASION: return drawEventZombieInvasion();
        case MAIN_FADE_IN: return;
        default: return openEvent();
    }
}

void LobbyMain::openEvent() {
    if (isAttacked) return;
    // An event's page leads on as it closes, but another screen may have taken its place.
    auto* const events = LobbyManager::Instance()->screen<LobbyEventManager>();
    // The state stays MAIN_EVENT while a page is open, so finding the lobby back at LOBBY_HOME
    // means that the page has closed.
    const bool isPageGone = subState == MAIN_EVENT && LobbyManager::Instance()->state == LOBBY_HOME;
    if (isPageGone && account->nextEventPopup < 0 && events) events->setCurrEventPopupIdx();
    if (account->nextEventPopup < 0) return;

    subState = MAIN_EVENT;
    // Takes the index and leaves -1 in its place, or the same event would open again on the next
    // frame.
    LobbyManager::Instance()->doShowEvent(std::exchange(account->nextEventPopup, -1), true);
}

void LobbyMain::endEventPopups(bool afterLoginPopup) {
    // invasionDue stays set when the invasion starts, which keeps the menus hidden while it runs.
    subState = invasionDue ? MAIN_INVASION : MAIN_NORMAL;
    if (invasionDue) {
        popupIndex = INVASION_START;
        resetTicker();
    }
    // The flag is touched only after a login's popup, since the left side is tested first. The
    // exchange returns the old value, so the community opens the first time and not again for this
    // screen.
    if (afterLoginPopup && !std::exchange(communityShown, true)) NaverCafe::Instance()->startHome();
}

// ---- The account ----

void LobbyMain::drawAccountInfo(Vec2 pos) {
    LobbyManager* const lobby = LobbyManager::Instance();
    // The texts are written into the animation's objects, so they must be set before the frame
    // that shows them is drawn.
    graphics->setObjStr(mainMenuAni, ROW_ACCOUNT, FRAME_ACCOUNT, OBJECT_NAME, account->nickname);
    graphics->setObjStr(mainMenuAni, ROW_ACCOUNT, FRAME_ACCOUNT, OBJECT_LEVEL,
                        app::Format("%02d", account->get(ACCOUNT_LEVEL)));
    graphics->drawAniOneFrame(mainMenuAni, pos, ROW_ACCOUNT, FRAME_ACCOUNT, nullptr);

    const auto placeOf = [&](int object) {
        return graphics->getObjPos(mainMenuAni, ROW_ACCOUNT, FRAME_ACCOUNT, object, &pos);
    };
    lobby->drawGradeIcon(placeOf(OBJECT_GRADE), account->get(ACCOUNT_GRADE), 1);
    // Without a leader in the deck the place of the face stays empty.
    if (const PlayerInfo* const leader = account->stageDeck.getLeader())
        lobby->drawSmallFace(placeOf(OBJECT_FACE), leader, faceSize);
    drawExperience(pos);
}

void LobbyMain::drawExperience(Vec2 pos) {
    const auto needed = static_cast<float>(account->getExp(account->get(ACCOUNT_LEVEL)));
    // The last level needs nothing more.
    const float share =
        needed > 0 ? std::clamp(static_cast<float>(account->get(ACCOUNT_EXP)) / needed, 0.0f, 1.0f) : 1;
    // The gauge is one full picture cut to the share: 150 of 600 points show a quarter of it. The
    // clip must be reset afterwards, or it would cut whatever is drawn next.
    graphics->setGaugeClip(mainMenuAni, ROW_ACCOUNT, FRAME_EXPERIENCE, pos, share);
    graphics->drawAniOneFrame(mainMenuAni, pos, ROW_ACCOUNT, FRAME_EXPERIENCE, nullptr);
    graphics->reSetClip();
}

void LobbyMain::doShowAccountInfo() { LobbyManager::Instance()->doShowOption(LobbyOption::accountTab); }
