/*
 * Takes the player from buttons to places: overlays above the current screen, tabs of the shop,
 * and the stage where a material can be found. An overlay whose screen doesn't exist is skipped. A
 * shop opens in two halves: the request is sent first, and doNetShowShopOk shows the tab when the
 * reply is in. The way to a stage decodes a place number, checks that the stage is open and sets
 * the account's chapter before the screen changes.
 */
#include <algorithm>
#include <array>
#include <functional>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/UpgradeItem.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/LobbyOption.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

constexpr int dialogueShopsClosed = 237;

constexpr int textStageClosed = 280;

// Counted from 0.
struct StagePlace {
    int chapter = 0;
    int stage = 0;  // -1: the one chosen last
};

StagePlace latestStage(std::array<ChapterInfo, UserDataManager::chapters>& chapters) {
    StagePlace latest;
    // Later finds overwrite earlier ones, so the highest chapter with an unlocked stage wins. With
    // everything locked the result is the first stage of the first chapter.
    for (int chapter = 0; chapter < UserDataManager::chapters; ++chapter) {
        for (int stage = 0; stage < ChapterInfo::maxStages; ++stage) {
            if (chapters[chapter].getSubChapter(stage)->get(STAGE_STATE) != STAGE_LOCKED)
                latest = {chapter, stage};
        }
    }
    return latest;
}

StagePlace findStage(int place, bool elite) {
    UserDataManager& account = *UserDataManager::Instance();
    // From 100 on, what remains is chapter times 100 plus stage, both counted from 1: 305 gives
    // chapter 2 and stage 4, counted from 0. 300 gives stage -1, and 0 stands for the latest
    // unlocked stage.
    const int number = place - (elite ? firstEliteStage : firstNormalStage);
    const int chapter = number / 100;
    if (chapter > 0) return {chapter - 1, number % 100 - 1};

    const StagePlace latest = latestStage(elite ? account.eliteChapters : account.normalChapters);
    return {number == 0 ? latest.chapter : 0, latest.stage};
}

// An elite stage is open with the normal one of its place.
bool isOpen(const StagePlace& place) {
    UserDataManager& account = *UserDataManager::Instance();
    // The limits come first, because the chapter is an index into the array below.
    if (place.chapter >= UserDataManager::chapters || place.chapter > account.lastReleasedChapter)
        return false;

    ChapterInfo& chapter = account.normalChapters[place.chapter];
    if (!chapter.get(CHAPTER_OPEN)) return false;
    // A place without a stage needs an open chapter and no more.
    if (place.stage < 0) return true;
    const SubChapterInfo* const stage = chapter.getSubChapter(place.stage);
    return stage && stage->get(STAGE_STATE) != STAGE_LOCKED;
}

}  // namespace

// ---- Overlays ----

void LobbyManager::showOverlay(int overlay) {
    if (!screens[overlay]) return;
    screens[overlay]->init();
    openOverlay(overlay);
}

void LobbyManager::doShowShop() { showOverlay(LOBBY_SHOP); }

void LobbyManager::doShowPackageGoods() { showOverlay(LOBBY_PACKAGE_GOODS); }

void LobbyManager::doShowWeekAttendance() { showOverlay(LOBBY_WEEK_ATTENDANCE); }

void LobbyManager::doShowInven() { showOverlay(LOBBY_INVENTORY); }

void LobbyManager::doButtonUniversalCell() { showOverlay(LOBBY_UNIVERSAL_CELL); }

void LobbyManager::doShowMail() { showOverlay(LOBBY_MAIL); }

void LobbyManager::doShowQuest() { showOverlay(LOBBY_QUEST); }

void LobbyManager::doShowGuideQuest() { showOverlay(LOBBY_GUIDE_QUEST); }

// Unlike its neighbours this enters a state by setState and opens no overlay.
void LobbyManager::doShowCampMission() { setState(LOBBY_CAMP_MISSION, true); }

void LobbyManager::doShowOption(int tab) {
    auto* const options = screen<LobbyOption>();
    if (!options) return;
    options->init(tab);
    openOverlay(LOBBY_OPTION);
}

void LobbyManager::doShowEvent(int tab, bool loginPopup) {
    auto* const events = screen<LobbyEventManager>();
    if (!events) return;
    events->hyperQuestMode = tab == hyperQuestTab;
    events->init(loginPopup);
    openOverlay(LOBBY_EVENT);
    // A negative tab falls back to the first one.
    events->doButtonTap(std::max(tab, 0));
}

// ---- Shops ----

bool LobbyManager::areShopsOpen() const {
    // Also open while the tutorial is still running, not just after it.
    return DialogueManager::Instance()->isTutorialRunning(TUTORIAL_EVOLUTION) ||
           UserDataManager::Instance()->getTutorialFinish(TUTORIAL_EVOLUTION);
}

bool LobbyManager::checkShopsOpen() {
    // A battle offers them as well, but has none.
    if (!screen<LobbyNewShopManager>()) return false;
    if (areShopsOpen()) return true;

    tellWhenItOpens(dialogueShopsClosed, shopsOpenAfter);
    return false;
}

void LobbyManager::tellWhenItOpens(int dialogue, int number) {
    DialogueManager& story = *DialogueManager::Instance();
    story.init(dialogue, false);
    graphics->tutorialMode = true;
    // Must follow init: the text that gets the number filled in belongs to the dialogue just
    // begun.
    story.table.setString(0, 0, formatText(story.table.getString(0, 0), {number}));
}

void LobbyManager::requestShop(void (NetworkManagerBase::*request)(), int tab) {
    if (!screen<LobbyNewShopManager>()) return;

    NetworkManager* const network = NetworkManager::Instance();
    std::invoke(request, network);
    // The tab is captured by value because the reply comes after this method has returned; the
    // screen is looked up again then, as it may be gone.
    network->setPostAction([this, tab] { doNetShowShopOk(tab); });
}

void LobbyManager::doNetShowShopOk(int tab) {
    auto* const shop = screen<LobbyNewShopManager>();
    if (!shop) return;
    // These two are where a guide quest sends the player. It doesn't come back afterwards.
    if (state == LOBBY_GUIDE_QUEST && (tab == SHOP_TAB_UNIT || tab == SHOP_TAB_GEAR)) closeOverlay();
    // With the shop already open just the tab changes.
    if (state != LOBBY_SHOP) doShowShop();
    shop->doNetTapChangeOk(tab);
}

void LobbyManager::doShowChargeStamina() {
    if (checkShopsOpen())
        requestShop(&NetworkManagerBase::SendChargeStaminaShopInfoRequest, SHOP_TAB_STAMINA);
}

void LobbyManager::doShowChargeCoin() {
    if (checkShopsOpen()) requestShop(&NetworkManagerBase::SendChargeGoldShopInfoRequest, SHOP_TAB_GOLD);
}

void LobbyManager::doShowGearShop() {
    if (checkShopsOpen()) requestShop(&NetworkManagerBase::SendGearShopInfoRequest, SHOP_TAB_GEAR);
}

void LobbyManager::doShowUnitShop() {
    if (checkShopsOpen()) requestShop(&NetworkManagerBase::SendCellShopInfoRequest, SHOP_TAB_UNIT);
}

// No tutorial holds this one back; requestShop still needs the shop screen.
void LobbyManager::doShowJewelShop() {
    requestShop(&NetworkManagerBase::SendJewelShopInfoRequest, SHOP_TAB_JEWEL);
}

// ---- To a stage ----

void LobbyManager::doButtonGoStage(int place) {
    // place is an index into the material's list, not yet a stage. Entries below firstNormalStage
    // are not taken for stages.
    if (!shownMaterial) return;
    const std::vector<int> places = shownMaterial->getPlaces();
    if (place < 0 || place >= std::ssize(places) || places[place] < firstNormalStage) return;

    const bool elite = places[place] >= firstEliteStage;
    const StagePlace target = findStage(places[place], elite);
    if (!isOpen(target)) return PopupManager::tell(textStageClosed);

    UserDataManager& account = *UserDataManager::Instance();
    account.eliteMode = elite;
    // The mode and the chapter are set first, so that getNowChapter returns the target chapter. A
    // stage of -1 leaves that chapter's currentStage as it was, and focusCurrentStage then selects
    // it.
    account.set(ACCOUNT_CHAPTER, target.chapter);
    if (target.stage >= 0) account.getNowChapter()->currentStage = target.stage;
    setState(LOBBY_STAGE_SELECT, true);
    focusCurrentStage();
}

void LobbyManager::doButtonFooter(int button) {
    switch (button) {
        case FOOTER_HEROES: return setState(LOBBY_HEROES, true);
        case FOOTER_BASE: return setState(LOBBY_COMMANDER, true);
        case FOOTER_QUESTS: return doShowQuest();
        case FOOTER_INVENTORY: return doShowInven();
        case FOOTER_MAIL: return doShowMail();
    }
}
