/*
 * Holds the account's records and finds, adds and removes them. Heroes, units, bases, gold
 * storages, gear and item stacks lie in lists that own them, so a returned pointer stays good
 * while a list grows but not after its record is removed. The vehicles are a fixed set.
 * displayList holds only numbers that stand for places in these lists, which recordOfEntry or
 * getItem turn back into records. The searches return null when nothing matches.
 */
#include <algorithm>

#include "Classes/Game/Account/AutoDeck.h"
#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "platform/services/Log.h"

namespace {

constexpr int evolutionColumn = 6;    // of "unit": the step that it starts with
constexpr int extraItemIdColumn = 1;  // of "extra_item"
constexpr int largestAddition = 999'999;

template <class Record>
using List = std::vector<std::unique_ptr<Record>>;

// Null for an index outside the list, so callers needn't check the range first.
template <class Record>
Record* at(const List<Record>& list, int index) {
    return index >= 0 && index < static_cast<int>(list.size()) ? list[index].get() : nullptr;
}

template <class Record>
Record* findByUid(const List<Record>& list, uint64_t uid) {
    // The projection reaches through the unique_ptr to the record. If several records share a uid,
    // as stacks from one addItem call do, the first is returned.
    const auto found = std::ranges::find(list, uid, &Record::uid);
    return found == list.end() ? nullptr : found->get();
}

// All records have their id in the first slot.
template <class Record>
Record* findByCode(const List<Record>& list, int code) {
    const auto found =
        std::ranges::find_if(list, [code](const auto& record) { return record->get(0) == code; });
    return found == list.end() ? nullptr : found->get();
}

// Destroys the record as well, so every other pointer to it must be dropped before. A null or
// unknown record removes nothing and gives false.
template <class Record>
bool removeFrom(List<Record>& list, const Record* record) {
    return std::erase_if(list, [record](const auto& each) { return each.get() == record; }) > 0;
}

PlayerInfo& append(List<PlayerInfo>& roster, std::unique_ptr<PlayerInfo> record) {
    // Taken before the record is added, while the size is still the place it will get.
    record->listIndex = static_cast<int>(roster.size());
    return *roster.emplace_back(std::move(record));
}

// The id, kind, ownership and level are set before initSkill, and a unit's evolution step before
// calBaseStat, so both work on a record filled that far. Keep this order.
PlayerInfo& addRecord(List<PlayerInfo>& roster, int code, int kind, bool owned) {
    auto record = std::make_unique<PlayerInfo>();
    record->set(PLAYER_ID, code);
    record->set(PLAYER_KIND, kind);
    record->set(PLAYER_OWNED, owned);
    record->set(PLAYER_LEVEL, 1);
    record->initSkill();
    if (kind == KIND_UNIT) record->set(PLAYER_EVOLUTION, DesignTables::getData(code, evolutionColumn));
    record->calBaseStat(1);
    return append(roster, std::move(record));
}

}  // namespace

// ---- Records ----

PlayerInfo* UserDataManagerBase::addHero(int code, bool owned) {
    return &addRecord(heroes, code, KIND_HERO, owned);
}

PlayerInfo* UserDataManagerBase::addUnit(int code, bool owned) {
    // The kind comes from the code because the list holds both army units and base units.
    return &addRecord(units, code, DesignTables::getDataKind(code), owned);
}

// Takes over a finished record and sets nothing but its place in the list; skills and stats are
// the caller's work.
PlayerInfo* UserDataManagerBase::addHero(std::unique_ptr<PlayerInfo> hero) {
    return &append(heroes, std::move(hero));
}

PlayerInfo* UserDataManagerBase::addUnit(std::unique_ptr<PlayerInfo> unit) {
    return &append(units, std::move(unit));
}

// The worn gear is taken off first, because the hero is destroyed below and the items point to
// their wearer. The items themselves stay in the account.
void UserDataManagerBase::removeHero(const PlayerInfo* hero) {
    for (const auto& item : gear) {
        if (hero && item->wearer == hero) item->wearer->removeGear(item.get());
    }
    removeFrom(heroes, hero);
}

void UserDataManagerBase::removeUnit(const PlayerInfo* unit) { removeFrom(units, unit); }

// Starts as not owned; checkAccountOpenContents grants it when the account reaches its level.
void UserDataManagerBase::addBase(int code) { addRecord(bases, code, KIND_BASE_BUILDING, false); }

void UserDataManagerBase::addGoldStorage(int code) {
    addRecord(goldStorages, code, KIND_GOLD_STORAGE, false);
}

// Also finds vehicles, which findPlayer doesn't know and would log as an error.
PlayerInfo* UserDataManagerBase::findHero(int code) {
    switch (DesignTables::getDataKind(code)) {
        case KIND_HERO: return findByCode(heroes, code);
        case KIND_VEHICLE: return findVehicle(code);
        default: return nullptr;
    }
}

PlayerInfo* UserDataManagerBase::findUnit(int code) { return findByCode(units, code); }

PlayerInfo* UserDataManagerBase::findBase(int code) { return findByCode(bases, code); }

PlayerInfo* UserDataManagerBase::findGoldStorge(int code) { return findByCode(goldStorages, code); }

// Finds vehicles that aren't owned too; loadForNet tests PLAYER_OWNED itself for this reason.
PlayerInfo* UserDataManagerBase::findVehicle(int code) {
    for (int i = 0; i < vehicleCount; i++) {
        if (vehicles[i].get(PLAYER_ID) == code) return &vehicles[i];
    }
    return nullptr;
}

PlayerInfo* UserDataManagerBase::findPlayer(int code) {
    switch (DesignTables::getDataKind(code)) {
        case KIND_HERO: return findByCode(heroes, code);
        case KIND_UNIT:
        case KIND_BASE_UNIT: return findUnit(code);
        case KIND_BASE_BUILDING: return findBase(code);
        case KIND_GOLD_STORAGE: return findGoldStorge(code);
        default:
            platform::logAssertion("Classes/Game/UserDataManager", "findPlayer", __LINE__);
            return nullptr;
    }
}

PlayerInfo* UserDataManagerBase::findHeroID(uint64_t uid) { return findByUid(heroes, uid); }

// The uid alone doesn't decide here: a unit with the right uid but another kind is passed over.
PlayerInfo* UserDataManagerBase::findUnitID(uint64_t uid, int kind) {
    for (const auto& unit : units) {
        if (unit->uid == uid && unit->get(PLAYER_KIND) == kind) return unit.get();
    }
    return nullptr;
}

// Base units lie among the units, so all three lists are searched, and the first match wins.
PlayerInfo* UserDataManagerBase::findBaseID(uint64_t uid) {
    for (const auto* roster : {&bases, &units, &goldStorages}) {
        if (PlayerInfo* const record = findByUid(*roster, uid)) return record;
    }
    return nullptr;
}

PlayerInfo* UserDataManagerBase::findGoldStorgeID(uint64_t uid) { return findByUid(goldStorages, uid); }

PlayerInfo* UserDataManagerBase::findVehicleID(uint64_t uid) {
    for (int i = 0; i < vehicleCount; i++) {
        if (vehicles[i].uid == uid) return &vehicles[i];
    }
    return nullptr;
}

// ---- Gear ----

ItemInfo* UserDataManagerBase::getGearItem(int index) { return at(gear, index); }

ItemInfo* UserDataManagerBase::findGearItem(int code) { return findByCode(gear, code); }

ItemInfo* UserDataManagerBase::findGearItemID(uint64_t uid) { return findByUid(gear, uid); }

ItemInfo* UserDataManagerBase::addGearItem(int code, uint64_t uid) {
    auto item = std::make_unique<ItemInfo>();
    // The id goes in before calBaseStat, which has nothing else to tell it what the item is.
    item->set(GEAR_ID, code);
    item->uid = uid;
    item->calBaseStat();
    return addGearItem(std::move(item));
}

ItemInfo* UserDataManagerBase::addGearItem(std::unique_ptr<ItemInfo> item) {
    return gear.emplace_back(std::move(item)).get();
}

// Copies only the code and uid. The new item has freshly calculated base stats and no link to the
// other's wearer.
ItemInfo* UserDataManagerBase::addGearItem(const ItemInfo& item) {
    return addGearItem(item.get(GEAR_ID), item.uid);
}

// The wearer and the hero screen, if it is the one open, let go of the item before removeFrom
// destroys it. The result tells whether it was in the list.
bool UserDataManagerBase::removeGearItem(ItemInfo* item) {
    if (item && item->wearer) item->wearer->removeGear(item);
    LobbyHeroManager* const screen = LobbyManager::Instance()->screen<LobbyHeroManager>();
    if (screen && item) screen->forgetGearItem(item);
    return removeFrom(gear, item);
}

// Three expansions give 50 + 5 * 3 = 65 places.
int UserDataManagerBase::getMaxGearInven() const { return 50 + 5 * get(ACCOUNT_GEAR_EXPANSIONS); }

// ---- Items ----

EtcItemInfo* UserDataManagerBase::getItem(int index) { return at(items, index); }

EtcItemInfo* UserDataManagerBase::findItem(int code) { return findByCode(items, code); }

EtcItemInfo* UserDataManagerBase::findItemID(uint64_t uid) { return findByUid(items, uid); }

// Adds up all stacks of the code, as one item can fill several.
int UserDataManagerBase::getItemAmount(int code) const {
    int amount = 0;
    for (const auto& stack : items) {
        if (stack->get(ETC_ITEM_ID) == code) amount += stack->get(ETC_ITEM_AMOUNT);
    }
    return amount;
}

// Gold and jewels are numbers of the account, not stacks, so getItemAmount wouldn't find them.
int UserDataManagerBase::getExtraItemCount(int code) const {
    if (code == ITEM_GOLD) return get(ACCOUNT_GOLD);
    if (code == ITEM_JEWEL) return get(ACCOUNT_JEWEL);
    return getItemAmount(code);
}

// Tops up the stacks that have room, then makes new ones with the given uid. If a full stack were
// 100, adding 250 to a stack of 80 would put 20 there and make stacks of 100, 100 and 30. Unknown
// codes and amounts of 0 or less change nothing.
void UserDataManagerBase::addItem(int code, int amount, uint64_t uid) {
    if (DesignTables::table(TABLE_EXTRA_ITEM).findRow(extraItemIdColumn, code) < 0) return;

    int left = std::min(amount, largestAddition);  // a wrong number from the server fills no memory
    for (const auto& stack : items) {
        const int held = stack->get(ETC_ITEM_AMOUNT);
        if (left <= 0) return;
        if (stack->get(ETC_ITEM_ID) != code || held >= EtcItemInfo::fullStack) continue;
        const int part = std::min(left, EtcItemInfo::fullStack - held);
        stack->add(ETC_ITEM_AMOUNT, part);
        left -= part;
    }
    for (; left > 0; left -= EtcItemInfo::fullStack) {
        auto stack = std::make_unique<EtcItemInfo>();
        stack->set(ETC_ITEM_ID, code);
        stack->uid = uid;
        stack->calBaseStat();
        stack->set(ETC_ITEM_AMOUNT, std::min(left, EtcItemInfo::fullStack));
        items.push_back(std::move(stack));
    }
}

// A negative amount raises the first stack: the server corrects the tickets held so.
bool UserDataManagerBase::removeItem(int code, int amount) {
    // Looks the stack up again in each round, because the one before is gone. Taking 120 from
    // stacks of 100 and 50 removes the first and leaves 30 in the second.
    while (EtcItemInfo* const stack = findItem(code)) {
        const int held = stack->get(ETC_ITEM_AMOUNT);
        if (held > amount) {
            stack->set(ETC_ITEM_AMOUNT, held - amount);
            return true;
        }
        removeItem(stack);
        // Uses the amount noted above, since the stack no longer exists here.
        amount -= held;
        if (amount == 0) return true;
    }
    // By now all stacks of the code are gone, so a caller that wants all or nothing must compare
    // getItemAmount first.
    return false;
}

bool UserDataManagerBase::removeItem(const EtcItemInfo* item) { return removeFrom(items, item); }

// ---- The list that a screen shows ----

PlayerInfo* UserDataManagerBase::recordOfEntry(int entry) const {
    // Units and heroes share one list of numbers: below firstHeroEntry is a place among the units,
    // from there on a place among the heroes. firstHeroEntry + 2 is the third hero.
    return entry >= firstHeroEntry ? at(heroes, entry - firstHeroEntry) : at(units, entry);
}

PlayerInfo* UserDataManagerBase::getPlayerInList(int index) {
    if (index < 0 || index >= static_cast<int>(displayList.size())) return nullptr;
    return recordOfEntry(displayList[index]);
}

// Here the entries are places among the items, so this fits only a list filled with items.
// Removing a stack shifts the places after it.
EtcItemInfo* UserDataManagerBase::getItemInList(int index) {
    if (index < 0 || index >= static_cast<int>(displayList.size())) return nullptr;
    return getItem(displayList[index]);
}

void UserDataManagerBase::arrangeItemInList() {
    // Sorts by code with the lowest first. Stacks of the same code keep their order, and entries
    // without an item go to the front.
    std::ranges::stable_sort(displayList, {}, [this](int entry) {
        const EtcItemInfo* const item = getItem(entry);
        return item ? item->get(ETC_ITEM_ID) : 0;
    });
}

void UserDataManagerBase::arrangeHeroList() {
    std::ranges::stable_sort(displayList, {}, [this](int entry) {
        const PlayerInfo* const hero = recordOfEntry(entry);
        return hero ? hero->get(PLAYER_ID) : 0;
    });
}

// Lists the owned records with the strongest first; equal ones keep their roster order. Base units
// are left out by their kind. The lists hold plain pointers and the order of this moment, so call
// it again after a record is removed or its power changes.
void UserDataManagerBase::setPowerSortList() {
    const auto collect = [](const List<PlayerInfo>& roster, int kind) {
        std::vector<PlayerInfo*> owned;
        for (const auto& record : roster) {
            if (record->get(PLAYER_OWNED) && record->get(PLAYER_KIND) == kind) owned.push_back(record.get());
        }
        std::ranges::stable_sort(owned, std::ranges::greater(), &PlayerInfo::getPower);
        return owned;
    };
    heroesByPower = collect(heroes, KIND_HERO);
    unitsByPower = collect(units, KIND_UNIT);
}

void UserDataManagerBase::setAutoCampBattleDeck() {
    // Passes the same check that canBattleContents puts to the heroes for the camp battle.
    setAutoDeck(campBattle.deck, &PlayerInfo::checkUseCampBattle);
}
