/*
 * Moves a camp mission along its chain and tells whether the account has enough idle members for
 * it. init follows the ids from row to row and copies the row it reaches; checkSlot then compares
 * the slots with the account's heroes and units, and checkCanStart sums that up. The state is
 * shared by the checks: slots are only looked at while the mission is idle.
 */
#include "Classes/Game/Data/CampMissionInfo.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Log.h"

namespace {

// Columns of "camp_mission".
enum Column {
    COLUMN_ID = 0,
    COLUMN_LEVEL = 1,
    COLUMN_NEXT = 2,
    COLUMN_CHAIN_LENGTH = 5,
    COLUMN_MINUTES = 6,
    COLUMN_SLOTS = 7,
    COLUMN_POWER = 8,
};
enum TextColumn { TEXT_SLOT_TYPES = 0, TEXT_REWARDS = 2, TEXT_AMOUNTS = 3 };

bool isIdle(const PlayerInfo& record) { return record.get(PLAYER_OWNED) && !record.onCampMission; }

}  // namespace

CampMissionTables::CampMissionTables() : missions("camp_mission") {
    // The language is read once, so tables made before a change of it keep the old texts.
    const std::string& language = KSGraphics::Instance()->language();
    names.load("string_camp_mission_name_" + language, false);
    descriptions.load("string_camp_mission_desc_" + language, false);
}

// id must hold the mission to start from, and stepCount the steps to take when advancing. With 3
// steps the next column is followed three times; with 0 the row of id itself is read.
void CampMissionInfo::init(const CampMissionTables& tables, bool advance) {
    const KSExcel& table = tables.missions;
    for (int steps = advance ? stepCount : 1; steps > 0; --steps) {
        id = table.getInt(table.findRow(COLUMN_ID, id), COLUMN_NEXT);
    }
    const int row = table.findRow(COLUMN_ID, id);
    // Only id is reset at the end of the chain. The other fields keep their former values, so look
    // at id first.
    if (row < 0) {
        id = 0;
        return;
    }

    requiredLevel = table.getInt(row, COLUMN_LEVEL);
    chainLength = table.getInt(row, COLUMN_CHAIN_LENGTH);
    minutes = table.getInt(row, COLUMN_MINUTES);
    power = table.getInt(row, COLUMN_POWER);
    rewards = rewardsInRow(table, row, TEXT_REWARDS, TEXT_AMOUNTS, 5);
    // The text tables are read at the row number of the mission, so their rows must be in the same
    // order.
    name = tables.names.getString(row);
    description = tables.descriptions.getString(row);
    canStart = false;

    slotCount = table.getInt(row, COLUMN_SLOTS);
    if (slotCount > maxSlots) platform::logAssertion("Classes/Game/CampMissionInfo", "init", __LINE__);
    // Later loops index the slots by this count: 7 is cut to 5, and a negative number becomes 0.
    slotCount = std::clamp(slotCount, 0, maxSlots);
    for (Slot& slot : slots) {
        slot.fillable = false;
        slot.member = nullptr;
    }
    for (int i = 0; i < slotCount; ++i) slots[i].type = table.getIntInString(row, TEXT_SLOT_TYPES, i);
}

// Made signed before the division, so that a past end gives a negative number. Less than a second
// on either side of the end reads 0.
int64_t CampMissionInfo::getRemaineTime() const {
    const auto left = static_cast<int64_t>(app::FT2ULL(endTime) - app::FT2ULL(app::FTGetNow()));
    return left / static_cast<int64_t>(app::ticksPerSecond);
}

void CampMissionInfo::checkSlot() {
    if (id == 0 || state != CAMP_MISSION_IDLE) return;

    UserDataManager& account = *UserDataManager::Instance();
    int idleHeroes = 0;
    int idleUnits = 0;
    for (const auto& hero : account.heroes) idleHeroes += isIdle(*hero);
    for (const auto& unit : account.units) idleUnits += isIdle(*unit) && unit->get(PLAYER_KIND) == KIND_UNIT;

    for (int i = 0; i < slotCount; ++i) {
        Slot& slot = slots[i];
        // A slot that asks for a certain id is judged by that record alone, looked up among the
        // heroes first and then the units.
        if (slot.requiredId != 0) {
            const PlayerInfo* const hero = account.findHero(slot.requiredId);
            const PlayerInfo* const wanted = hero ? hero : account.findUnit(slot.requiredId);
            slot.fillable = wanted && isIdle(*wanted);
            continue;
        }
        // A reference, so that each slot filled uses up one of its pool. With one idle hero and
        // two hero slots, only the first is fillable.
        int& idle = slot.type == KIND_HERO ? idleHeroes : idleUnits;
        slot.fillable = idle > 0;
        if (slot.fillable) --idle;
    }
}

bool CampMissionInfo::checkCanStart() {
    canStart = true;
    const int level = UserDataManager::Instance()->get(ACCOUNT_LEVEL);
    if (id == 0 || state != CAMP_MISSION_IDLE || level < requiredLevel) return canStart;

    checkSlot();
    // Stops at slotCount, because init leaves the unused slots unfillable. A mission without slots
    // passes.
    canStart =
        std::all_of(slots.begin(), slots.begin() + slotCount, [](const Slot& slot) { return slot.fillable; });
    return canStart;
}
