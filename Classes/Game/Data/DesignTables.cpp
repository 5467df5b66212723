/*
 * Holds the design tables and the texts of the current language in memory and answers lookups by
 * id. The range an id falls in decides its kind, its table and the column with its key; from the
 * row found there comes a cell, or the entry number of a name or description. loadExcelData has to
 * run before any lookup, and freeExcelData releases everything. Texts are returned by reference,
 * so copy one that must outlive a reload.
 */
#include "Classes/Game/Data/DesignTables.h"

#include <algorithm>
#include <array>
#include <limits>

#include "Classes/Game/Data/DataKind.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

namespace {

// In the order of eTable.
constexpr std::string_view tableNames[] = {
    "hero",
    "hero_enchant",
    "hero_evolution",
    "hero_combo",
    "zombie",
    "active_skill",
    "passive_skill",
    "unit",
    "unit_enchant",
    "unit_evolution",
    "upgrade_base",
    "hero_gear",
    "gear_enchant",
    "equip_evolution",
    "armor_car",
    "extra_item",
    "money",
    "etc_skill",
    "account_level",
    "base_unit",
    "gold_storage",
    "gear_set",
    "gear_grade",
    "hero_costume",
    "shop_gear",
    "guild_contribution",
    "guild_mission",
    "guild_skill",
    "guild_war_score",
    "guild_dungeon",
    "mileage",
    "enemy_group",
};
// Catches a missing or extra name, but not a wrong order.
static_assert(std::size(tableNames) == TABLES);

// Indexes both textListNames and textLists, so a new list goes into the same position in each.
enum TextList {
    HERO_NAMES,
    HERO_DESCS,
    ITEM_NAMES,
    ITEM_DESCS,
    GEAR_NAMES,
    SKILL_NAMES,
    SKILL_DESCS,
    ZOMBIE_NAMES,
    BUFF_NAMES,
    TEXT_LISTS,
};

// Each is followed by the language.
constexpr std::string_view textListNames[] = {
    "string_hero_name_",  "string_hero_desc_",   "string_item_name_",
    "string_item_desc_",  "string_gear_name_",   "string_skill_name_",
    "string_skill_desc_", "string_zombie_name_", "string_buff_name_",
};
static_assert(std::size(textListNames) == TEXT_LISTS);

std::array<KSExcel, TABLES> tables;
std::array<KSExcel, TEXT_LISTS> textLists;

constexpr int none = -1;

struct IdRange {
    int end;  // the first id beyond it
    int kind;
    int table = none;
    int keyColumn = 1;
    int nameColumn = none;  // a cell there is an entry of both text lists
    int names = none;
    int descs = none;
};

// Upwards without gaps. The kinds without a name here have no table.
constexpr IdRange idRanges[] = {
    {1000, KIND_HERO, TABLE_HERO, 1, 2, HERO_NAMES, HERO_DESCS},
    {2000, KIND_UNIT, TABLE_UNIT, 1, 2, HERO_NAMES, HERO_DESCS},
    {3000, KIND_ACTIVE_SKILL, TABLE_ACTIVE_SKILL, 1, 2, SKILL_NAMES, SKILL_DESCS},
    {4000, KIND_PASSIVE_SKILL, TABLE_PASSIVE_SKILL, 1, 3, SKILL_NAMES, SKILL_DESCS},
    {5000, KIND_VEHICLE, TABLE_ARMOR_CAR, 1, 2, HERO_NAMES, HERO_DESCS},
    {6000, KIND_OBJECT_SKILL, TABLE_ETC_SKILL},
    {10000, KIND_BASE_UNIT, TABLE_BASE_UNIT, 1, 2, HERO_NAMES, HERO_DESCS},
    {20000, KIND_ZOMBIE, TABLE_ZOMBIE, 1, 2, ZOMBIE_NAMES},
    {60000, KIND_BASE_BUILDING, TABLE_UPGRADE_BASE, 1, 2, HERO_NAMES, HERO_DESCS},
    {80000, KIND_EXTRA_ITEM, TABLE_EXTRA_ITEM, 1, 2, ITEM_NAMES, ITEM_DESCS},
    {90000, 12},
    {100000, 13},
    {200000, KIND_PLACE},
    {300000, 15},
    {400000, KIND_MONEY, TABLE_MONEY, 1, 2, ITEM_NAMES, ITEM_DESCS},
    {500000, KIND_BOX},
    {600000, 18},
    {700000, KIND_GOLD_STORAGE, TABLE_GOLD_STORAGE, 1, 3, HERO_NAMES, HERO_DESCS},
    {10100000, KIND_GEAR, TABLE_HERO_GEAR, 1, 2, GEAR_NAMES},
    {10200000, KIND_GUILD_DUNGEON, TABLE_GUILD_DUNGEON, 0},
    {10300000, KIND_GUILD_SKILL, TABLE_GUILD_SKILL, 0},
    {std::numeric_limits<int>::max(), KIND_GUILD_MISSION, TABLE_GUILD_MISSION, 0},
};

// Finds the first range whose end is above the id: 999 is a hero and 1000 already a unit. The last
// range is left out of the search and so takes every id from 10300000 up. Negative ids land in the
// first one.
const IdRange& rangeOf(int id) {
    const auto last = std::end(idRanges) - 1;
    return *std::upper_bound(std::begin(idRanges), last, id,
                             [](int wanted, const IdRange& range) { return wanted < range.end; });
}

// A row of a table that an id stands for.
struct Place {
    const KSExcel* table;
    int row;

    // Must be tested before table is used, which is null for kinds without a table.
    explicit operator bool() const { return row >= 0; }
};

Place findPlace(const IdRange& range, int id) {
    if (range.table == none) return {nullptr, none};

    const KSExcel& table = tables[range.table];
    return {&table, table.findRow(range.keyColumn, id)};
}

// Returned by reference when there is no text, so it has to outlive the calls.
const std::string noText;

// The member pointer selects names or descriptions, so both share one lookup. The row of the id
// holds an entry number, and the text is at that row of the list. A kind without such a list, or
// an id without a row, gives the empty text.
const std::string& textOf(int id, int IdRange::* list) {
    const IdRange& range = rangeOf(id);
    if (range.*list == none) return noText;

    const Place place = findPlace(range, id);
    if (!place) return noText;
    return textLists[range.*list].getString(place.table->getInt(place.row, range.nameColumn));
}

}  // namespace

void DesignTables::loadExcelData() {
    for (int which = 0; which < TABLES; ++which) tables[which].load(tableNames[which], false);
    loadStrData();
}

// Reads the language at each call, so calling it again after a change replaces the texts and
// leaves the tables alone.
void DesignTables::loadStrData() {
    const std::string& language = KSGraphics::Instance()->language();
    for (int which = 0; which < TEXT_LISTS; ++which) {
        textLists[which].load(std::string(textListNames[which]) + language, false);
    }
}

void DesignTables::freeExcelData() {
    for (KSExcel& table : tables) table.release();
    for (KSExcel& list : textLists) list.release();
}

const KSExcel& DesignTables::table(eTable which) { return tables[which]; }

int DesignTables::getDataKind(int id) { return rangeOf(id).kind; }

// An id without a row gives -1, which a caller can't tell from a cell that holds -1.
int DesignTables::getData(int id, int column) {
    const Place place = findPlace(rangeOf(id), id);
    return place ? place.table->getInt(place.row, column) : -1;
}

// An id without a row gives the empty text.
const std::string& DesignTables::getStrData(int id, int column) {
    const Place place = findPlace(rangeOf(id), id);
    return place ? place.table->getString(place.row, column) : noText;
}

const std::string& DesignTables::getName(int id) { return textOf(id, &IdRange::names); }

const std::string& DesignTables::getDesc(int id) { return textOf(id, &IdRange::descs); }

// The type itself is the row, with no check here; calBaseStat keeps BUFF_NONE away from it.
const std::string& DesignTables::getBuffName(int type) { return textLists[BUFF_NAMES].getString(type); }

// Splits one string cell into its fields. For an unknown id it is the empty text that gets parsed.
int DesignTables::getDataInStr(int id, int column, int field) {
    return KSUtil::getDataInString(getStrData(id, column), field);
}

int DesignTables::getDataCountInStr(int id, int column) {
    return KSUtil::getDataCountInString(getStrData(id, column));
}

// Counts the rows of a whole table, named by the first id of its range: 1000 gives the units,
// while 1001 gives 0.
int DesignTables::getDataLen(int firstId) {
    // Each of these must start a range that has a table, because the index below is not checked
    // for none.
    constexpr int firstIds[] = {0, 1000, 2000, 3000, 4000, 5000, 6000, 10000, 20000, 600000, 700000};
    if (std::find(std::begin(firstIds), std::end(firstIds), firstId) == std::end(firstIds)) return 0;
    return tables[rangeOf(firstId).table].rowCount();
}
