/*
 * Checks whether the player can pay, plans local notifications, and looks up events and fills in
 * their store and calendar data. The add methods for money take a signed change and answer whether
 * the balance covers it, without changing the balance; with showPopup they also tell the player
 * what is short. Those messages share one path, in which a Money entry ties a balance to its text
 * and, for some, to the shop that sells it. Notifications are cancelled before they are planned
 * again, so the methods can be repeated after a change of switches or totals.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "engine/bridge/KS.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "engine/ui/PopupManager.h"
#include "platform/services/Log.h"

namespace {

// Numbers by which the popups and getStrData() find a text.
enum GeneralText {
    TEXT_NOT_ENOUGH_GOLD = 46,
    TEXT_NOT_ENOUGH_JEWEL = 47,
    TEXT_NOT_ENOUGH_STAMINA = 181,
    TEXT_NOT_ENOUGH_BATTLE_COIN = 288,
    TEXT_NOT_ENOUGH_WORLD_BOSS_COIN = 289,
    TEXT_NOT_ENOUGH_MATERIAL = 374,
    TEXT_STAMINA_FULL = 501,
    TEXT_NOT_ENOUGH_GUILD_COIN = 855,
    TEXT_FIRST_SUPPLY = 877,
    TEXT_SECOND_SUPPLY = 878,
};

// The supply number is added to the first id, so the two supplies use 40002 and 40003.
enum NotificationId { NOTIFY_SUPPLY = 40001, NOTIFY_STAMINA = 300009 };

// The night is outside these two, both hours included.
constexpr int firstDayHour = 8;
// The hour alone is compared: 20:59 is still day, 21:00 is night.
constexpr int lastDayHour = 20;

// These three are the numbers handed to IAPManager::getIapItem().
constexpr int chapterClearProduct = 7;
constexpr int levelUpProduct = 8;
constexpr int monthlyTicketProduct = 6;

// Ties an item code to the account slot that holds its amount.
struct Balance {
    int item;
    eAccountStat slot;
};
constexpr Balance balances[] = {
    {ITEM_GOLD, ACCOUNT_GOLD},
    {ITEM_JEWEL, ACCOUNT_JEWEL},
    {ITEM_BATTLE_COIN, ACCOUNT_BATTLE_COIN},
    {ITEM_ACCOUNT_EXP, ACCOUNT_EXP},
    {ITEM_WORLD_BOSS_COIN, ACCOUNT_WORLD_BOSS_COIN},
    {ITEM_GUILD_COIN, ACCOUNT_GUILD_COIN},
    {ITEM_STAMINA, ACCOUNT_STAMINA},
    {ITEM_MATERIAL1, ACCOUNT_MATERIAL1},
    {ITEM_MATERIAL2, ACCOUNT_MATERIAL2},
};

struct Money {
    int slot;
    int shortText;
    // When this is null the player gets a plain message instead of a question that leads to a
    // shop.
    void (*goToShop)() = nullptr;  // that sells it
};
constexpr Money gold{ACCOUNT_GOLD, TEXT_NOT_ENOUGH_GOLD, UserDataManagerBase::doButtonGoGoldShop};
constexpr Money jewels{ACCOUNT_JEWEL, TEXT_NOT_ENOUGH_JEWEL, UserDataManagerBase::doButtonGoJewelShop};
constexpr Money stamina{ACCOUNT_STAMINA, TEXT_NOT_ENOUGH_STAMINA, UserDataManagerBase::doButtonGoStaminaShop};
constexpr Money battleCoins{ACCOUNT_BATTLE_COIN, TEXT_NOT_ENOUGH_BATTLE_COIN};
constexpr Money worldBossCoins{ACCOUNT_WORLD_BOSS_COIN, TEXT_NOT_ENOUGH_WORLD_BOSS_COIN};
constexpr Money guildCoins{ACCOUNT_GUILD_COIN, TEXT_NOT_ENOUGH_GUILD_COIN};

void tellShort(const Money& money) {
    if (!money.goToShop) return PopupManager::tell(money.shortText);
    PopupManager::ask(money.shortText, money.goToShop);
}

// A price is a negative amount. With 500 gold, -500 leaves 0 and passes, -600 would leave -100 and
// fails. Anything from 0 up passes unchecked.
bool covers(const Stat& account, const Money& money, int amount, bool showPopup) {
    // Added in 64 bits, since two large 32-bit values could overflow.
    if (amount >= 0 || int64_t{account.get(money.slot)} + amount >= 0) return true;
    if (showPopup) tellShort(money);
    return false;
}

}  // namespace

std::optional<eAccountStat> balanceOf(int item) {
    // An item outside the table has no balance of its own, and the caller gets nullopt.
    const auto found = std::ranges::find(balances, item, &Balance::item);
    return found == std::end(balances) ? std::nullopt : std::optional(found->slot);
}

// ---- What the player can pay ----

bool UserDataManagerBase::addGold(int amount, bool showPopup) {
    // The balance itself stays as it is, here and in the methods like it.
    return covers(*this, gold, amount, showPopup);
}

bool UserDataManagerBase::addJewel(int amount, bool showPopup) {
    return covers(*this, jewels, amount, showPopup);
}

bool UserDataManagerBase::addStamina(int amount, bool showPopup) {
    // A refusal returns before the stamina timer is touched.
    if (!covers(*this, stamina, amount, showPopup)) return false;
    // The next point comes a full period after this.
    if (get(ACCOUNT_STAMINA) < get(ACCOUNT_MAX_STAMINA)) setRemainTime(TIMER_STAMINA);
    return true;
}

bool UserDataManagerBase::addBattleCoin(int amount, bool showPopup) {
    return covers(*this, battleCoins, amount, showPopup);
}

bool UserDataManagerBase::addWorldBossCoin(int amount, bool showPopup) {
    return covers(*this, worldBossCoins, amount, showPopup);
}

bool UserDataManagerBase::addGuildCoin(int amount, bool showPopup) {
    return covers(*this, guildCoins, amount, showPopup);
}

// These show the message without a check, for callers that already know the balance is short.
void UserDataManagerBase::showCoinErrorMsg() { tellShort(gold); }
void UserDataManagerBase::showJewelErrorMsg() { tellShort(jewels); }
void UserDataManagerBase::showStaminaErrorMsg() { tellShort(stamina); }
void UserDataManagerBase::showBattleCoinErrorMsg() { tellShort(battleCoins); }
void UserDataManagerBase::showWorldBossCoinErrorMsg() { tellShort(worldBossCoins); }
void UserDataManagerBase::showGuildCoinErrorMsg() { tellShort(guildCoins); }

void UserDataManagerBase::showMaterialErrorMsg() {
    LobbyManager::Instance()->setMessage(KSGraphics::Instance()->getStrData(TEXT_NOT_ENOUGH_MATERIAL), 0);
}

// Static, so that the Money entries above can hold it as a plain function pointer.
void UserDataManagerBase::doButtonGoGoldShop() { LobbyManager::Instance()->doShowChargeCoin(); }

void UserDataManagerBase::doButtonGoJewelShop() { LobbyManager::Instance()->doShowJewelShop(); }

void UserDataManagerBase::doButtonGoStaminaShop() { LobbyManager::Instance()->doShowChargeStamina(); }

// Gold, jewels and stamina come with the server's new totals.
void UserDataManagerBase::addItem(const Reward& content) {
    // Kinds without a case are ignored, and so are money codes that have no line of their own.
    switch (DesignTables::getDataKind(content.code)) {
        case KIND_EXTRA_ITEM: addItem(content.code, content.amount, 0); break;
        case KIND_MONEY:
            if (content.code == ITEM_BATTLE_COIN) add(ACCOUNT_BATTLE_COIN, content.amount);
            if (content.code == ITEM_WORLD_BOSS_COIN) add(ACCOUNT_WORLD_BOSS_COIN, content.amount);
            // Concerns the refill timer alone; the stamina total isn't raised by this call.
            if (content.code == ITEM_STAMINA) addStamina(content.amount, false);
            break;
        case KIND_BASE_UNIT:
            // Marks the unit as owned whatever the amount, and passes over a code that has no
            // record.
            if (PlayerInfo* const unit = findUnit(content.code)) unit->set(PLAYER_OWNED, 1);
            break;
    }
}

// ---- Notifications ----

bool UserDataManagerBase::getPushOn(int kind, int delaySeconds) const {
    // A delay of 0 asks about the switches alone. Otherwise the hour of arrival counts: 7200
    // seconds from 19:30 is 21:30, which is refused while the night switch is off.
    if (!pushSwitches[PUSH_NIGHT] && delaySeconds != 0) {
        int hour = 0;
        app::FTSeperateHour(app::FTAddSec(app::FTGetNow(), delaySeconds), hour);
        if (hour < firstDayHour || hour > lastDayHour) return false;
    }
    return pushSwitches[PUSH_MASTER] && pushSwitches[kind];
}

void UserDataManagerBase::setPushSupply(int supply) {
    const int id = NOTIFY_SUPPLY + supply;
    // Comes before the check of the switches, so that switching supplies off also removes what was
    // planned.
    KS::LocalNotification::cancel(id);
    if (!getPushOn(PUSH_SUPPLY, 0)) return;

    // Supply 1 is bit 0 and supply 2 is bit 1: a value of 2 means that the second was taken and
    // the first wasn't.
    const bool taken = dailyRewardsTaken >> (supply - 1) & 1;
    const _FILETIME now = app::FTGetNow();
    _FILETIME time = app::FTAddHour(getDefaultDayTime(), supply == 1 ? 10 : 14);
    // A supply already taken, or whose hour is past, is announced a day later; the delay below is
    // counted from this time.
    if (taken || app::CompareFileTime(time, now) < 0) time = app::FTAddDay(time, 1);

    const GeneralText text = supply == 1 ? TEXT_FIRST_SUPPLY : TEXT_SECOND_SUPPLY;
    const auto delay = static_cast<int>(app::FT2SEC(app::FileTimeSubtract2ULL(time, now)));
    KS::LocalNotification::show(KSGraphics::Instance()->getStrData(text), delay, id);
}

void UserDataManagerBase::setPushSupplies() {
    for (const int supply : {1, 2}) setPushSupply(supply);
}

void UserDataManagerBase::setPushStamina() {
    // Done even when the stamina is full, which removes a notification that no longer applies.
    KS::LocalNotification::cancel(NOTIFY_STAMINA);
    const int missing = get(ACCOUNT_MAX_STAMINA) - get(ACCOUNT_STAMINA);
    if (missing <= 0) return;

    // The point under way needs the time that checkStaminaTime() gives, the others a full period
    // each. With 4 missing, 300 seconds a point and 120 to the next, that is 300 * 3 + 120 = 1020.
    const int delay = get(ACCOUNT_STAMINA_SECONDS) * (missing - 1) + checkStaminaTime();
    // The delay is passed on here, so the night switch counts, unlike for supplies.
    if (!getPushOn(PUSH_TIMED, delay)) return;
    KS::LocalNotification::show(KSGraphics::Instance()->getStrData(TEXT_STAMINA_FULL), delay, NOTIFY_STAMINA);
}

// ---- Events ----

EventInfo* UserDataManagerBase::findEventInfo(int type, int id) {
    for (const auto& event : events) {
        // Both have to match, since events of different types may share an id. The pointer is
        // lent: events keeps the object.
        if (event->type == type && event->id == id) return event.get();
    }
    return nullptr;
}

RewardEventInfo* UserDataManagerBase::findRewardEvent(int id) {
    for (const auto& event : events) {
        // Other kinds of event stand in the same list; the cast gives null for them, so an equal
        // id doesn't match.
        auto* const steps = dynamic_cast<RewardEventInfo*>(event.get());
        if (steps && steps->id == id) return steps;
    }
    return nullptr;
}

HyperQuestEventInfo* UserDataManagerBase::findHyperQuestEvent(int id) {
    const auto found = std::ranges::find(hyperQuests, id, &HyperQuestEventInfo::id);
    return found == hyperQuests.end() ? nullptr : &*found;
}

UserEvent* UserDataManagerBase::findUserEvent(int eventId) {
    // The result points into the list itself, so it shouldn't be kept while entries are added or
    // removed.
    const auto found = std::ranges::find(userEvents, eventId, &UserEvent::eventId);
    return found == userEvents.end() ? nullptr : &*found;
}

ClaimedBits* UserDataManagerBase::findClaimedBits(int eventId) {
    const auto found = std::ranges::find(claimedBits, eventId, &ClaimedBits::eventId);
    return found == claimedBits.end() ? nullptr : &*found;
}

void UserDataManagerBase::initEventShopIapInfo() {
    const IAPManager& store = *IAPManager::Instance();
    // Needs events to be filled already. Shop events bring their own store code, the two reward
    // events use fixed products, and other types are left alone.
    for (const auto& event : events) {
        switch (event->type) {
            case EVENT_SHOP:
            case EVENT_SPECIAL_SHOP: event->storeItem = store.getIapItem(event->storeCode); break;
            case EVENT_CHAPTER_CLEAR: event->storeItem = store.getIapItem(chapterClearProduct); break;
            case EVENT_LEVEL_UP: event->storeItem = store.getIapItem(levelUpProduct); break;
        }
    }
    // The monthly ticket has an event outside the list, so the loop doesn't reach it.
    monthlyTicketEvent.storeItem = store.getIapItem(monthlyTicketProduct);
}

void UserDataManagerBase::initAttendance() {
    // Emptied first: if the table has no row for this month, the calendar stays empty and the
    // month blank. The days attended, which came with the message, aren't touched.
    attendance.month.clear();
    attendance.days = {};
    attendance.bonus = {};
    int year, month, day, hour, minute, second;
    // Runs after the clock is set, because the month has to be the server's and not the device's.
    app::FTSeperate(app::FTGetNow(), year, month, day, hour, minute, second);
    const KSExcel table("attendance_event");
    const int row = table.findRow(0, month);
    if (row < 0) return platform::logAssertion("Classes/Game/UserDataManager", "initAttendance", __LINE__);

    attendance.month = std::to_string(month);
    for (int i = 0; i < static_cast<int>(attendance.days.size()); i++) {
        // Three columns a day, of which two are read: day 0 uses columns 2 and 3, day 1 uses 5 and
        // 6.
        attendance.days[i] = {table.getInt(row, 3 * i + 2), table.getInt(row, 3 * i + 3)};
    }
    const std::vector<Reward> bonus =
        rewardsInRow(table, row, 1, 2, static_cast<int>(attendance.bonus.size()));
    // Places that the row doesn't fill keep the empty values set at the start.
    std::ranges::copy(bonus, attendance.bonus.begin());
}
