/*
 * Starts, hurries and finishes the work of the buildings on the lobby's main screen. A button
 * method checks the building's record, sends a request through BaseWork or NetworkManager, and
 * leaves a doNet method as the action for the reply; that method then updates the record, the
 * effects and the guide quests. Taught steps call the doNet methods directly, after filling in
 * what a reply would have brought. Actions for replies go through actionOn, which finds the
 * building again by its index.
 */
#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/services/Log.h"

// Upgrades, productions and harvests. Tutorials play them through without the server.

namespace {

enum Text {
    TEXT_STORE_FULL = 710,
    TEXT_RAISE_HEADQUARTERS = 711,
};

enum GuideQuest { QUEST_HARVEST_NOW = 20, QUEST_UPGRADE = 6 };

// What a producer makes.
struct Product {
    int item;
    eAccountStat held;
    // Code of the building whose PLAYER_PRODUCTION is the room for this material, as
    // doCannotHavest reads it.
    int store;
    MoneyEffect::Kind coin;
    // Completed by a harvest of this product, whether or not jewels were used.
    int guideQuest;
};
constexpr Product material1{ITEM_MATERIAL1, ACCOUNT_MATERIAL1, 600202, MoneyEffect::MATERIAL1, 2};
constexpr Product material2{ITEM_MATERIAL2, ACCOUNT_MATERIAL2, 600201, MoneyEffect::MATERIAL2, 3};

constexpr int coins = 20;

// Tells two kinds of producer apart by a single border: codes from FIRST_MATERIAL1_PRODUCER
// upwards make material1, all lower ones material2. It doesn't check that the code is a
// producer's, so callers must know that.
const Product& productOf(int producer) {
    return producer >= FIRST_MATERIAL1_PRODUCER ? material1 : material2;
}

bool isTaught(eTutorial tutorial) {
    return KSGraphics::Instance()->tutorialMode && DialogueManager::Instance()->getDialogueId() == tutorial;
}

// Where the popup shows the building.
Vec2 popupCoinSource() {
    const KSGraphics& graphics = *KSGraphics::Instance();
    return graphics.screenCentre - Vec2{200 * graphics.aniScale, 0};
}

void restartTickers(LobbyMain::tagBUILDINGINFO& building) {
    for (KSTicker* ticker : {&building.picture, &building.overlay, &building.clock}) ticker->reset(-1);
}

// A refusal, and then the popup of the building that can lift it.
void referTo(int code, std::string text) {
    // The screen is looked up when the message is answered, not when it is shown. If the player is
    // no longer at home by then, no popup opens.
    PopupManager::tell(std::move(text), [code] {
        if (auto* const home = LobbyManager::Instance()->screen<LobbyMain>()) home->doLinkBuildingPopup(code);
    });
}

}  // namespace

std::function<void()> LobbyMain::actionOn(const tagBUILDINGINFO& building, BuildingOperation operation) {
    // Keeps the index instead of a reference, as the screen may be gone or rebuilt before the
    // action runs. Without the home screen or a record the action does nothing, so the operations
    // may use record() without a check.
    return [index = building.index, operation] {
        auto* const home = LobbyManager::Instance()->screen<LobbyMain>();
        if (home && home->buildings[index].record()) (home->*operation)(home->buildings[index]);
    };
}

// ---- Upgrades ----

void LobbyMain::doButtonUpgradeStart() {
    PlayerInfo* const record = selectedRecord();
    if (!record || isHeldByHeadquarters(*record)) return;
    if (isTaught(TUTORIAL_HEADQUARTERS) && selectedBuilding->code() == OBJECT_OWN_BASE) {
        // No reply will bring the end of the work, so it is set here before the shared follow-up
        // runs.
        record->workEnd = app::FTAddSec(app::FTGetNow(), BaseWork::secondsToUpgrade(*record));
        return doNetUpgradeStartOk(*selectedBuilding);
    }
    if (record->get(PLAYER_OWNED) == 0 || record->isMaxLevel()) return;
    // While an upgrade is running, the same button offers to finish it at once.
    if (record->upgrading) return doShowFinishUpgradeNow();
    BaseWork::requestUpgrade(*record, actionOn(*selectedBuilding, &LobbyMain::doNetUpgradeStartOk));
}

bool LobbyMain::isHeldByHeadquarters(const PlayerInfo& record) {
    const PlayerInfo* const headquarters = account->findPlayer(OBJECT_OWN_BASE);
    // A building may not rise above the headquarters: with those at level 5, one at level 4 can be
    // upgraded and one at level 5 is held. The headquarters themselves are let through, as is
    // everything when the account has none.
    if (!headquarters || headquarters == &record ||
        record.get(PLAYER_LEVEL) < headquarters->get(PLAYER_LEVEL))
        return false;
    // In this tutorial the refusal is silent, since the message would lead the player to another
    // popup.
    if (!isTaught(TUTORIAL_BASE)) referTo(OBJECT_OWN_BASE, graphics->getStrData(TEXT_RAISE_HEADQUARTERS));
    return true;
}

void LobbyMain::doNetUpgradeStartOk(tagBUILDINGINFO& building) {
    BaseWork::startUpgrade(*building.record());
    checkGuideBuilding();
    KSSound::Instance()->playEffect("5026.mp3");
    restartTickers(building);
    setBuidingInfo(nullptr);
}

void LobbyMain::doButtonFinishUpgrade() {
    const PlayerInfo* const record = selectedRecord();
    if (!record) return;
    if (isTaught(TUTORIAL_HEADQUARTERS)) return doNetLevelupOK(*selectedBuilding);  // its time has run out
    BaseWork::requestFinish(*record, actionOn(*selectedBuilding, &LobbyMain::doNetLevelupOK));
}

void LobbyMain::doShowFinishUpgradeNow() {
    const PlayerInfo* const record = selectedRecord();
    if (!record) return;
    // Serves both kinds of work: a producing building is harvested at once, any other has its
    // upgrade finished.
    const bool produces = record->workState == WORK_PRODUCING;
    // The store is checked before the offer, so the player isn't asked to pay for a harvest that
    // has no room.
    if (produces && doCannotHavest(*record)) return;
    if (isTaught(TUTORIAL_BASE)) return harvestInTutorial(*selectedBuilding);
    if (isTaught(TUTORIAL_HEADQUARTERS)) return doNetLevelupOK(*selectedBuilding);

    const auto yes = produces ? &LobbyMain::doButtonHarvestNow : &LobbyMain::doButtonFinishUpgradeNow;
    BaseWork::offerFinishNow(*record, actionOn(*selectedBuilding, yes));
}

void LobbyMain::doButtonFinishUpgradeNow(tagBUILDINGINFO& building) {
    // Reached through actionOn, which has already made sure that the record exists.
    BaseWork::requestFinishNow(*building.record(), actionOn(building, &LobbyMain::doNetLevelupOK));
}

void LobbyMain::doNetLevelupOK(tagBUILDINGINFO& building) {
    PlayerInfo& record = *building.record();
    BaseWork::finishUpgrade(record, isTaught(TUTORIAL_HEADQUARTERS));
    subState = MAIN_NORMAL;
    startPopupEffect(PopupEffect::Upgrade);
    setBuidingInfo(nullptr);
    doShowUpgradeStatInfo(record);
    addMoneyEffect(MoneyEffect::GOLD, popupCoinSource(), coins);
    account->doGuideQuestComplete(QUEST_UPGRADE);
}

// ---- Productions ----

void LobbyMain::doButtonProduceStart(tagBUILDINGINFO& building) {
    selectedBuilding = &building;  // the reply writes the end into its record
    PlayerInfo& record = *building.record();
    if (isTaught(TUTORIAL_BASE)) {
        record.workEnd = app::FTAddSec(app::FTGetNow(), BaseWork::secondsToProduce);
        return doNetProduceStartOk(building);
    }
    if (record.get(PLAYER_OWNED) == 0) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendObjectProduceRequest(record.uid);
    network->setPostAction(actionOn(building, &LobbyMain::doNetProduceStartOk));
}

void LobbyMain::doNetProduceStartOk(tagBUILDINGINFO& building) {
    BaseWork::startProduction(*building.record());
    restartTickers(building);
    startPopupEffect(PopupEffect::Produce);
    // The end is announced only while the cooldown is below zero, and the cooldown starts anew
    // only if announceEnd returns true. The order of the two conditions keeps announceEnd from
    // being called during the cooldown.
    if (notificationCooldown < 0 && BaseWork::announceEnd(*building.record(), BaseWork::secondsToProduce))
        notificationCooldown = BaseWork::secondsBetweenHarvests;
    checkGuideBuilding();
}

// ---- Harvests ----

bool LobbyMain::doCannotHavest(const PlayerInfo& record) {
    // Buildings that produce no material need no store and are never refused.
    if (!isProducer(record.get(PLAYER_ID))) return false;
    const Product& product = productOf(record.get(PLAYER_ID));
    const PlayerInfo* const store = account->findPlayer(product.store);
    if (!store) {
        platform::logAssertion("Classes/Game/LobbyMain", __func__, __LINE__);
        return false;
    }
    // The harvest must fit in whole. With room for 1000 and a harvest of 200, up to 1000 - 200 =
    // 800 may be held already; at 801 it is refused.
    if (store->get(PLAYER_PRODUCTION) - record.get(PLAYER_PRODUCTION) >= account->get(product.held))
        return false;

    const std::string& name = DesignTables::getName(product.store);
    referTo(product.store, formatText(graphics->getStrData(TEXT_STORE_FULL), {name, name}));
    return true;
}

void LobbyMain::doButtonHarvestType(int code) {
    tagBUILDINGINFO* const building = findBuilding(code);
    if (building && building->record()) doButtonHarvest(*building);
}

void LobbyMain::doButtonHarvest(tagBUILDINGINFO& building) {
    if (doCannotHavest(*building.record())) return;
    // Both ways of harvesting end in doNetHarvestOk, and this flag tells it which one was taken.
    // It is set before the request so that the reply finds it.
    harvestsByJewels = false;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendObjectHarvestRequest(building.record()->uid);
    network->setPostAction(actionOn(building, &LobbyMain::doNetHarvestOk));
}

// Doesn't look at the store again: doShowFinishUpgradeNow did so before it made the offer that
// leads here.
void LobbyMain::doButtonHarvestNow(tagBUILDINGINFO& building) {
    harvestsByJewels = true;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendObjectHarvestDirectlyRequest(building.record()->uid);
    network->setPostAction(actionOn(building, &LobbyMain::doNetHarvestOk));
}

void LobbyMain::harvestInTutorial(tagBUILDINGINFO& building) {
    const Product& product = productOf(building.code());
    const int amount = building.record()->get(PLAYER_PRODUCTION);
    doShowHarvestInfo(product.item, amount);
    // There is no reply to bring the new amount, so the harvest is added to the account here.
    account->add(product.held, amount);
    doNetHarvestOk(building);
}

void LobbyMain::doNetHarvestOk(tagBUILDINGINFO& building) {
    BaseWork::finishProduction(*building.record());
    subState = MAIN_NORMAL;
    setBuidingInfo(nullptr);

    const Product& product = productOf(building.code());
    addMoneyEffect(product.coin,
                   isBuildingPopupOpen() ? popupCoinSource() : camera.origin + distanceFromOrigin(building),
                   coins);
    account->doGuideQuestComplete(product.guideQuest);
    if (harvestsByJewels) account->doGuideQuestComplete(QUEST_HARVEST_NOW);
}
