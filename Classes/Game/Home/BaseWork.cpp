/*
 * Handles timed work on a PlayerInfo: its price and time left, the requests to the server, the
 * change of state and the phone's notification. The request functions leave the record's work
 * state alone and hand the caller's two actions to NetworkManager. The start and finish functions
 * then set the state through setWork, and refresh the badges. Notifications go by the record's
 * PLAYER_ID, so showing and cancelling must use the same one.
 */
#include "Classes/Game/Home/BaseWork.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/bridge/KS.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

enum Text {
    TEXT_ASK_FINISH_UPGRADE = 225,
    TEXT_FINISH_NOW = 226,
    TEXT_UPGRADE_OVER = 229,
    TEXT_LEFT_TODAY = 308,
    TEXT_FEW_MATERIALS = 374,
    TEXT_ASK_FINISH_PRODUCTION = 707,
    TEXT_PRODUCTION_OVER = 712,
};

// Each step of the time that is left costs, also one that has been begun.
constexpr int secondsInPriceStep = 600;
constexpr int jewelsForStep = 5;

std::string text(int number) { return KSGraphics::Instance()->getStrData(number); }

// For a record that isn't owned it returns before the actions are handed over, so neither ok nor
// error runs and a caller must not wait for them. Otherwise the request goes first and the actions
// are attached after it.
void send(void (NetworkManagerBase::*request)(uint64_t), const PlayerInfo& record, BaseWork::Action ok,
          BaseWork::Action error) {
    if (record.get(PLAYER_OWNED) == 0) return;
    NetworkManager* const network = NetworkManager::Instance();
    (network->*request)(record.uid);
    network->setPostAction(std::move(ok), std::move(error));
}

// Keeps workState and upgrading in step; upgrading is true during a production as well. A change
// to any state clears both finished flags, while workEnd is cleared on going idle and left as it
// stands at a start.
void setWork(PlayerInfo& record, eWorkState work) {
    record.workState = work;
    record.upgrading = work != WORK_IDLE;
    record.upgradeFinished = record.productionFinished = false;
    if (work == WORK_IDLE) record.workEnd = {};
}

}  // namespace

// ---- Costs and times ----

int BaseWork::costOf(const PlayerInfo& record, int item) {
    const auto& items = record.levelUp.items;
    const auto found = std::ranges::find(items, item, &UpgradeItem::itemId);
    return found == items.end() ? 0 : found->required;
}

// The requirement that never falls short is the time, in minutes.
int BaseWork::secondsToUpgrade(const PlayerInfo& record) { return costOf(record, ITEM_ALWAYS_MET) * 60; }

double BaseWork::secondsLeft(const PlayerInfo& record) { return account().getRemainUpgradeTime(&record); }

// A production lasts 3600 s, so 900 s left give 1 - 900 / 3600 = 0.75. The clamp holds the share
// at 1 once the time left is negative, and a total of 0 gives 0 instead of a division by zero.
float BaseWork::shareDone(const PlayerInfo& record) {
    const int total = record.workState == WORK_PRODUCING ? secondsToProduce : secondsToUpgrade(record);
    return total > 0 ? static_cast<float>(std::clamp(1 - secondsLeft(record) / total, 0.0, 1.0)) : 0;
}

// With 1250 s left, 1250 / 600 is about 2.08, which rounds up to 3 steps and 15 jewels. Work that
// is already over counts as 0 s and costs nothing.
int BaseWork::finishNowPrice(const PlayerInfo& record) {
    const double steps = std::ceil(std::max(secondsLeft(record), 0.0) / secondsInPriceStep);
    return static_cast<int>(steps) * jewelsForStep;
}

// ---- Asking the player and the server ----

void BaseWork::offerFinishNow(const PlayerInfo& record, Action yes) {
    const int allowed = account().get(ACCOUNT_FINISH_MAX);
    const int left = allowed - account().get(ACCOUNT_FINISH_USED);
    if (left <= 0) return LobbyManager::Instance()->doShowResetFinishCount();

    const int question =
        record.workState == WORK_PRODUCING ? TEXT_ASK_FINISH_PRODUCTION : TEXT_ASK_FINISH_UPGRADE;
    // Shows what is left, not what is used: with 5 allowed and 2 used it reads (3/5).
    const std::string count = text(TEXT_LEFT_TODAY) + app::Format(" (%d/%d)", left, allowed);
    PopupManager::askToPay(PopupKind::Jewels, finishNowPrice(record), text(question) + "\n" + count,
                           std::move(yes));
    PopupManager::Instance()->setTitle(text(TEXT_FINISH_NOW));
}

void BaseWork::requestUpgrade(const PlayerInfo& record, Action ok, Action error) {
    for (const int material : {ITEM_MATERIAL1, ITEM_MATERIAL2}) {
        if (!UpgradeItem{material, costOf(record, material)}.isMet())
            return LobbyManager::Instance()->setMessage(text(TEXT_FEW_MATERIALS), 0);
    }
    // Comes after the materials, so a lack of those is reported first. Here the call serves as a
    // check: when it returns false, nothing is sent.
    if (!account().addGold(-record.getLevelupCost(), true)) return;
    send(&NetworkManagerBase::SendObjectUpgradeRequest, record, std::move(ok), std::move(error));
}

void BaseWork::requestFinish(const PlayerInfo& record, Action ok, Action error) {
    KS::LocalNotification::cancel(record.get(PLAYER_ID));
    // Exactly 0 still counts as running; the request goes out once the value is negative.
    if (secondsLeft(record) >= 0) return;
    send(&NetworkManagerBase::SendObjectUpgradeFinishRequest, record, std::move(ok), std::move(error));
}

// Sends whatever time is left. The day's allowance and the price are dealt with in offerFinishNow,
// so this belongs in its yes action.
void BaseWork::requestFinishNow(const PlayerInfo& record, Action ok, Action error) {
    KS::LocalNotification::cancel(record.get(PLAYER_ID));
    send(&NetworkManagerBase::SendObjectUpgradeFinishDirectlyRequest, record, std::move(ok),
         std::move(error));
}

// ---- What the server has granted ----

void BaseWork::startUpgrade(PlayerInfo& record) {
    // The state has to be set before announceEnd, which chooses its message by workState.
    setWork(record, WORK_UPGRADING);
    announceEnd(record, secondsToUpgrade(record));
    account().checkUpgrade();
}

void BaseWork::finishUpgrade(PlayerInfo& record, bool consume) {
    setWork(record, WORK_IDLE);
    record.doLevelUp(consume);  // it sets the badges too
}

// Announces nothing, unlike startUpgrade; a caller that wants a notification calls announceEnd
// itself.
void BaseWork::startProduction(PlayerInfo& record) { setWork(record, WORK_PRODUCING); }

void BaseWork::finishProduction(PlayerInfo& record) {
    setWork(record, WORK_IDLE);
    KS::LocalNotification::cancel(record.get(PLAYER_ID));
    account().checkUpgrade();
}

// ---- The phone's notifications ----

bool BaseWork::announceEnd(const PlayerInfo& record, int seconds) {
    // Also false when no time is left. The seconds go to getPushOn because the player's wish
    // depends on when the notification would appear.
    if (seconds <= 0 || !account().getPushOn(PUSH_TIMED, seconds)) return false;

    const int code = record.get(PLAYER_ID);
    // The phone knows no colour tags, which the record's own text may have.
    const std::string message = record.workState == WORK_PRODUCING
                                    ? formatText(text(TEXT_PRODUCTION_OVER), {DesignTables::getName(code)})
                                    : LobbyManager::getItemName(code) + " " + text(TEXT_UPGRADE_OVER);
    KS::LocalNotification::show(message, seconds, code);
    return true;
}

void BaseWork::announceAgain() {
    std::vector<const PlayerInfo*> works;
    const auto add = [&works](const PlayerInfo& record) {
        if (record.workState != WORK_IDLE) works.push_back(&record);
    };
    for (const auto* records : {&account().bases, &account().units, &account().goldStorages}) {
        for (const auto& record : *records) add(*record);
    }
    // Those beyond may be a former player's.
    for (const PlayerInfo& vehicle : std::span(account().vehicles).first(account().vehicleCount))
        add(vehicle);
    // Soonest first, because the loop below compares a harvest only with the last one announced
    // before it.
    std::ranges::sort(works, {}, [](const PlayerInfo* record) { return secondsLeft(*record); });

    // The earliest end at which another harvest gets its own notification. Harvests ending in 100,
    // 300 and 450 s: the first is shown and sets this to 400, the second is passed over, the third
    // is shown and sets it to 750. Upgrades neither heed nor move it, and a harvest that
    // announceEnd refuses leaves it unchanged.
    int nextHarvest = 0;
    for (const PlayerInfo* const record : works) {
        // Before the test below, so that a harvest that is passed over loses its earlier
        // notification too.
        KS::LocalNotification::cancel(record->get(PLAYER_ID));
        const auto seconds = static_cast<int>(secondsLeft(*record));
        const bool isHarvest = record->workState == WORK_PRODUCING;
        if (isHarvest && seconds < nextHarvest) continue;
        if (announceEnd(*record, seconds) && isHarvest) nextHarvest = seconds + secondsBetweenHarvests;
    }
}
