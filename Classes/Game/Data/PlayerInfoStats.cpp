/*
 * Computes the numbers of a record from its tables, level and progress. calBaseStat resets what
 * bonuses build up on and hands over to the method for the kind, which copies plain columns, grows
 * HP, defence and attack with the level, and saves the bases. Heroes and army units then open
 * skills, add passives, for heroes gear too, cap the result and save the bases again. Later steps
 * read slots that earlier ones set, so id, kind, level and progress must be there before the call.
 */
#include <algorithm>
#include <limits>

#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/Grades.h"
#include "Classes/Game/Data/PassiveSkillStat.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "engine/KSMath.h"
#include "platform/services/Log.h"

// The order of the steps counts. Each is computed in single precision and cut to a whole
// number: anything else gives results that are off by one.

namespace {

constexpr int unchanged = 10000;  // a ratio that leaves a value as it is

// The columns of what grows with the level.
struct GrownColumns {
    int growth;  // percent of the value, a level
    int hp;
    int defence;
    int attack;
};

// A kind without such columns gets -1, by which calStat knows that it has to return the value as
// it came.
constexpr GrownColumns grownColumns(int kind) {
    switch (kind) {
        case KIND_HERO: return {13, 14, 15, 16};
        case KIND_UNIT: return {17, 18, 19, 20};
        case KIND_ZOMBIE: return {10, 11, 12, 13};
        case KIND_VEHICLE: return {11, 12, 15, 13};
        case KIND_BASE_UNIT: return {5, 6, 7, 8};
        default: return {-1, -1, -1, -1};
    }
}

int truncated(double value) {
    using Limits = std::numeric_limits<int>;
    // Casting a number that int can't hold is undefined in C++, so it is held to the limits first.
    // The cast then cuts towards zero: 66.5 becomes 66.
    return static_cast<int>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

int multiplied(int value, float factor) { return truncated(static_cast<float>(value) * factor); }

// Adds so many percent of the value to a sum.
int withPercent(int sum, int value, double percent) {
    // The percent are of the value and not of the sum, so several bonuses on one value add up and
    // don't multiply. The share is rounded to a whole number before it is added.
    const float share = static_cast<float>(value * percent) / 100;
    return truncated(sum + KSMath::round(share, 0));
}

// The growth is per 10000, a level.
int grownCost(int cost, int growth, int level) {
    // The growth is an amount and not a share of the cost: a cost of 100 with a growth of 5000 is
    // 102 at level 4. It counts the whole level, so level 1 already has one step.
    return truncated(cost + KSMath::round(static_cast<float>(growth * level) / 10000, 0));
}

std::string colored(int grade, const std::string& name) {
    return "<c" + std::string(Grades::getGradeColorString(grade)) + ">" + name + "</c>";
}

}  // namespace

// Can be called again at will for the stats that it rebuilds: passives and gear add to slots that
// are set anew here or from the tables, so nothing piles up. A kind without a case below gets only
// the resets.
void PlayerInfo::calBaseStat(float factor) {
    gearBonus.fill(0);
    for (int slot = PLAYER_SCALE; slot <= PLAYER_VOICE; ++slot) set(slot, 0);
    // Has to follow the loop, which has just cleared PLAYER_DAMAGE. Heroes and army units replace
    // the three resistances by their columns, other kinds keep 10000. The attack speed has no
    // column in any of the lists below, so it starts from here.
    for (const int slot :
         {PLAYER_DAMAGE, PLAYER_RES_MAGIC, PLAYER_RES_MELEE, PLAYER_RES_RANGE, PLAYER_ATT_SPEED}) {
        set(slot, unchanged);
    }

    switch (get(PLAYER_KIND)) {
        case KIND_HERO: return calHeroStat(factor);
        case KIND_UNIT: return calUnitStat(factor);
        case KIND_ZOMBIE: return calZombieStat(factor);
        case KIND_VEHICLE: return calVehicleStat(factor);
        case KIND_BASE_BUILDING: return calBuildingStat();
        case KIND_BASE_UNIT: return calBaseUnitStat(factor);
        case KIND_GOLD_STORAGE: return calGoldStorageStat();
    }
}

// The cost goes up by one every two levels: 65 at level 1, and at level 4 65 + 1.5, cut to 66.
void PlayerInfo::calHeroStat(float factor) {
    static constexpr SlotColumn columns[] = {
        {PLAYER_SCALE, 3},          {PLAYER_CLASS, 4},         {PLAYER_MOVE_SPEED, 6},
        {PLAYER_ATT_TYPE, 7},       {PLAYER_RES_KNOCKBACK, 8}, {PLAYER_IMMUNITY, 9},
        {PLAYER_RES_RANGE, 10},     {PLAYER_RES_MAGIC, 11},    {PLAYER_RES_MELEE, 12},
        {PLAYER_MIN_ATT_RATIO, 17}, {PLAYER_CRI, 18},          {PLAYER_CRIPOW, 19},
        {PLAYER_DODGE, 20},         {PLAYER_RES_STUN, 28},     {PLAYER_RES_FREEZE, 29},
        {PLAYER_RES_CONFUSE, 30},   {PLAYER_VOICE, 35},        {PLAYER_FACE, 36},
    };
    // Goes first because setGrownStats needs PLAYER_MIN_ATT_RATIO from these columns.
    copyColumns(columns);
    setGrownStats(factor, 1);
    setCooldowns(0, 0);
    set(PLAYER_COST, truncated(65 + (get(PLAYER_LEVEL) - 1) / 2.0));
    set(PLAYER_SUMMON_COOLDOWN, 30000);
    set(PLAYER_SQUAD_SIZE, 1);
    setNames();
    // During the next steps the bases hold the values without passives and gear. The save at the
    // end replaces them, so afterwards they include both, with the caps applied.
    saveBaseStat();

    openSkills();
    // Follows openSkills, so a passive that has just opened counts at once. Gear comes after it
    // and scales what the passives have already raised; the caps come last, or a bonus could go
    // beyond them.
    calPassiveAddStat();
    calEquipItemAddStat();
    setUpgradeItemInfo();
    getExp();
    capStats();

    const bool wearsGear = std::any_of(gear.begin(), gear.end(), [](const ItemInfo* item) { return item; });
    // A hero without gear keeps the costume it had. Whoever takes off the last piece has to call
    // doSetCostumeIdx, as removeGear does.
    if (wearsGear) doSetCostumeIdx();
    saveBaseStat();
}

void PlayerInfo::calUnitStat(float factor) {
    static constexpr SlotColumn columns[] = {
        {PLAYER_SCALE, 3},           {PLAYER_SUBTYPE, 4},        {PLAYER_CLASS, 5},
        {PLAYER_SUMMON_COOLDOWN, 7}, {PLAYER_SQUAD_SIZE, 8},     {PLAYER_MOVE_SPEED, 10},
        {PLAYER_ATT_TYPE, 11},       {PLAYER_RES_KNOCKBACK, 12}, {PLAYER_IMMUNITY, 13},
        {PLAYER_RES_RANGE, 14},      {PLAYER_RES_MAGIC, 15},     {PLAYER_RES_MELEE, 16},
        {PLAYER_MIN_ATT_RATIO, 21},  {PLAYER_CRI, 22},           {PLAYER_CRIPOW, 23},
        {PLAYER_DODGE, 24},          {PLAYER_RES_STUN, 32},      {PLAYER_RES_FREEZE, 33},
        {PLAYER_RES_CONFUSE, 34},    {PLAYER_VOICE, 36},
    };
    constexpr int costColumn = 25;
    constexpr int costGrowthColumn = 26;
    constexpr int attackCooldownColumn = 27;

    const int id = get(PLAYER_ID);
    copyColumns(columns);
    // Class 0 has neither enchants nor evolutions, and calStat leaves them out for it as well. For
    // other classes the two bonuses must be loaded before setGrownStats, which uses them through
    // calStat.
    if (get(PLAYER_CLASS) != 0) {
        getUnitEnchantData();
        getUnitEvolutionData();
    }
    setGrownStats(factor, factor);
    setCooldowns(DesignTables::getData(id, attackCooldownColumn), -1);

    // Each evolution adds half the cost, shared by the squad.
    const int cost = DesignTables::getData(id, costColumn);
    // A squad of 0 would divide by zero below, so it counts as one.
    const int squad = get(PLAYER_SQUAD_SIZE) == 0 ? 1 : get(PLAYER_SQUAD_SIZE);
    // With a cost of 300, evolution 3 and a squad of 2 this is 300 * 2 / 2 / 2 = 150. Evolution 1
    // adds nothing. The divisions are in whole numbers, each cutting off its rest.
    const int evolutionCost = cost * (get(PLAYER_EVOLUTION) - 1) / 2 / squad;
    const int growth = DesignTables::getData(id, costGrowthColumn);
    set(PLAYER_COST, grownCost(cost, growth, get(PLAYER_LEVEL)) + evolutionCost);
    setNames();
    saveBaseStat();

    openSkills();
    calPassiveAddStat();
    setUpgradeItemInfo();
    getExp();
    capStats();
    const bool isBus = id == 1503 || id == 1504;  // both without a face in the tables
    if (isBus) set(PLAYER_FACE, 54);
    saveBaseStat();
}

void PlayerInfo::calVehicleStat(float factor) {
    static constexpr SlotColumn columns[] = {
        {PLAYER_FACE, 3},           {PLAYER_COST, 6},      {PLAYER_DRIVE_TIME, 7}, {PLAYER_MOVE_SPEED, 8},
        {PLAYER_RES_KNOCKBACK, 9},  {PLAYER_IMMUNITY, 10}, {PLAYER_CRI, 16},       {PLAYER_CRIPOW, 17},
        {PLAYER_MIN_ATT_RATIO, 14}, {PLAYER_DODGE, 18},    {PLAYER_SCALE, 22},     {PLAYER_VOICE, 23},
    };
    constexpr int firstSkillColumn = 19;

    copyColumns(columns);
    // The factor strengthens HP and attack here; defence keeps its grown value.
    setGrownStats(factor, 1);
    setCooldowns(0, 0);
    setNames();
    saveBaseStat();

    // Vehicles get no passives, gear or caps, so the bases saved above stay as they are. Their
    // skills have the level of the vehicle itself.
    clearSkills();
    for (int i = 0; i < activeSkills; ++i) setOwnSkill(i, firstSkillColumn + i, KIND_ACTIVE_SKILL);
    setUpgradeItemInfo();
}

void PlayerInfo::calZombieStat(float factor) {
    static constexpr SlotColumn columns[] = {
        {PLAYER_SCALE, 3},          {PLAYER_FACE, 4},          {PLAYER_COSTUME, 6},
        {PLAYER_MOVE_SPEED, 7},     {PLAYER_RES_KNOCKBACK, 8}, {PLAYER_IMMUNITY, 9},
        {PLAYER_MIN_ATT_RATIO, 14}, {PLAYER_CRI, 27},          {PLAYER_CRIPOW, 28},
        {PLAYER_DODGE, 29},         {PLAYER_VOICE, 30},        {PLAYER_RES_STUN, 31},
        {PLAYER_RES_FREEZE, 32},    {PLAYER_RES_CONFUSE, 33},
    };
    constexpr int firstSkillColumn = 15;  // of each skill: cooldown, class, id

    copyColumns(columns);
    setGrownStats(factor, 1);
    set(PLAYER_SUBTYPE, -1);
    set(PLAYER_SQUAD_SIZE, 1);
    setNames();
    saveBaseStat();

    clearSkills();
    for (int i = 0; i < 4; ++i) {
        // Three columns for each skill: the third one has its cooldown in column 21, its class in
        // 22 and its id in 23. The fourth ends at column 26, just before PLAYER_CRI.
        const int column = firstSkillColumn + 3 * i;
        set(PLAYER_COOLDOWN + i, DesignTables::getData(get(PLAYER_ID), column));
        setOwnSkill(i, column + 2, DesignTables::getData(get(PLAYER_ID), column + 1));
    }
}

void PlayerInfo::calBaseUnitStat(float factor) {
    static constexpr SlotColumn columns[] = {
        {PLAYER_SUMMON_COOLDOWN, 3}, {PLAYER_MIN_ATT_RATIO, 9}, {PLAYER_CRI, 13},
        {PLAYER_CRIPOW, 14},         {PLAYER_DODGE, 15},        {PLAYER_FACE, 18},
        {PLAYER_RES_STUN, 19},       {PLAYER_RES_FREEZE, 20},   {PLAYER_RES_CONFUSE, 21},
    };
    constexpr int attackCooldownColumn = 10;
    constexpr int skillColumn = 12;
    constexpr int costColumn = 16;
    constexpr int costGrowthColumn = 17;

    const int id = get(PLAYER_ID);
    copyColumns(columns);
    // The list above has no columns for these. Without this the scale would stay at the 0 that
    // calBaseStat gives it, and the others at whatever they were before.
    for (const int slot : {PLAYER_MOVE_SPEED, PLAYER_RES_KNOCKBACK, PLAYER_IMMUNITY, PLAYER_SCALE}) {
        set(slot, unchanged);
    }
    setGrownStats(factor, factor);
    setCooldowns(DesignTables::getData(id, attackCooldownColumn), -1);
    set(PLAYER_SQUAD_SIZE, 0);
    set(PLAYER_COST, grownCost(DesignTables::getData(id, costColumn),
                               DesignTables::getData(id, costGrowthColumn), get(PLAYER_LEVEL)));
    set(PLAYER_VOICE, -1);
    setNames();
    saveBaseStat();

    clearSkills();
    setOwnSkill(0, skillColumn, KIND_OBJECT_SKILL);
    setUpgradeItemInfo();
}

// Growth counts from level 0 here, but from level 1 in a gold storage. With 100 to start and 20 a
// level, level 3 gives 160 for a building and 140 for a storage.
void PlayerInfo::calBuildingStat() {
    const int id = get(PLAYER_ID);
    set(PLAYER_PRODUCTION, DesignTables::getData(id, 5) + DesignTables::getData(id, 6) * get(PLAYER_LEVEL));
    set(PLAYER_FACE, DesignTables::getData(id, 3));
    text = DesignTables::getName(id);
    setUpgradeItemInfo();
}

void PlayerInfo::calGoldStorageStat() {
    const int id = get(PLAYER_ID);
    const int levels = get(PLAYER_LEVEL) - 1;
    set(PLAYER_PRODUCTION, DesignTables::getData(id, 7) + DesignTables::getData(id, 8) * levels);
    set(PLAYER_FACE, DesignTables::getData(id, 4));
    text = DesignTables::getName(id);
    setUpgradeItemInfo();
}

void PlayerInfo::copyColumns(std::span<const SlotColumn> columns) {
    for (const auto& [slot, column] : columns) set(slot, DesignTables::getData(get(PLAYER_ID), column));
}

int PlayerInfo::calStat(int value, int extraLevels) const {
    const int kind = get(PLAYER_KIND);
    const int column = grownColumns(kind).growth;
    if (column < 0) return value;

    const double growth = DesignTables::getData(get(PLAYER_ID), column);
    // A value of 1000 that grows by 5 percent is 1450 at level 10, after nine steps. With
    // extraLevels 1 it is 1500, which is how a later level can be asked for without changing the
    // record.
    const int grown = withPercent(value, value, growth * (extraLevels + get(PLAYER_LEVEL) - 1));
    if (kind != KIND_UNIT || get(PLAYER_CLASS) == 0) return grown;
    // Both bonuses are taken from the value at level 1: in the example, 20 and 30 percent add 200
    // and 300 to the 1450 and give 1950.
    return withPercent(withPercent(grown, value, enchantBonus), value, evolutionBonus);
}

void PlayerInfo::setGrownStats(float factor, float defenceFactor) {
    const GrownColumns columns = grownColumns(get(PLAYER_KIND));
    const auto grown = [this](int column) {
        return calStat(DesignTables::getData(get(PLAYER_ID), column), 0);
    };

    // A zombie has at least 1 HP before the factor is applied.
    const int lowestHp = get(PLAYER_KIND) == KIND_ZOMBIE ? 1 : 0;
    set(PLAYER_MAXHP, multiplied(std::max(grown(columns.hp), lowestHp), factor));
    set(PLAYER_HP, get(PLAYER_MAXHP));
    set(PLAYER_DEF, multiplied(grown(columns.defence), defenceFactor));

    const int attack = grown(columns.attack);
    // Taken from the attack before the factor, and then both are multiplied. An attack of 1450
    // with a ratio of 8000 has a lowest attack of 1160; a factor of 1.5 makes them 2175 and 1740,
    // with a spread of 435.
    const int minAttack = truncated(static_cast<float>(attack) * get(PLAYER_MIN_ATT_RATIO) / 10000);
    set(PLAYER_ATT, multiplied(attack, factor));
    set(PLAYER_MIN_ATT, multiplied(std::max(minAttack, 0), factor));
    set(PLAYER_ATT_SPREAD, get(PLAYER_ATT) - get(PLAYER_MIN_ATT));
}

void PlayerInfo::setCooldowns(int attack, int skill) {
    set(PLAYER_COOLDOWN, attack);
    set(PLAYER_COOLDOWN + 1, skill);
    set(PLAYER_COOLDOWN + 2, -1);
    set(PLAYER_COOLDOWN + 3, -1);
}

void PlayerInfo::setNames() {
    const std::string& name = DesignTables::getName(get(PLAYER_ID));
    // The grade is written into the text, so a new grade shows only after the next calculation.
    text = get(PLAYER_KIND) == KIND_ZOMBIE ? name : colored(get(PLAYER_GRADE), name);
    resourceName = DesignTables::getStrData(get(PLAYER_ID), 0);
}

void PlayerInfo::clearSkills() {
    // Empties all places, so that those the kind doesn't fill hold nothing from before. The
    // methods for heroes and army units don't call it: they work on the skill levels that the
    // record already has.
    for (SkillInfo& skill : skills) skill.set(-1, 0, nullptr);
}

void PlayerInfo::setOwnSkill(int index, int column, int skillClass) {
    skills[index].set(DesignTables::getData(get(PLAYER_ID), column), skillClass, nullptr, get(PLAYER_LEVEL));
}

// Heroes open their skills by level, army units by evolution.
void PlayerInfo::openSkills() {
    const int reached = get(get(PLAYER_KIND) == KIND_HERO ? PLAYER_LEVEL : PLAYER_EVOLUTION);
    for (SkillInfo& skill : skills) {
        // Skills that can be used already keep their level. None is closed again here, even if the
        // level or evolution is lower than before.
        if (skill.isEmpty() || skill.canUse() || skill.get(SKILL_UNLOCK_VALUE) > reached) continue;

        // The level goes in first, since the skill's own calculation follows it.
        skill.set(SKILL_LEVEL, 1);
        skill.calBaseStat();
        skill.set(SKILL_UNLOCKED, 1);
    }
}

void PlayerInfo::saveBaseStat() {
    static constexpr int pairs[][2] = {
        {PLAYER_MAXHP, PLAYER_MAXHP_BASE},
        {PLAYER_DEF, PLAYER_DEF_BASE},
        {PLAYER_MOVE_SPEED, PLAYER_MOVE_SPEED_BASE},
        {PLAYER_ATT_SPEED, PLAYER_ATT_SPEED_BASE},
        {PLAYER_RES_STUN, PLAYER_RES_STUN_BASE},
        {PLAYER_RES_FREEZE, PLAYER_RES_FREEZE_BASE},
        {PLAYER_RES_CONFUSE, PLAYER_RES_CONFUSE_BASE},
        {PLAYER_RES_KNOCKBACK, PLAYER_RES_KNOCKBACK_BASE},
        {PLAYER_IMMUNITY, PLAYER_IMMUNITY_BASE},
        {PLAYER_RES_MELEE, PLAYER_RES_MELEE_BASE},
        {PLAYER_RES_RANGE, PLAYER_RES_RANGE_BASE},
        {PLAYER_RES_MAGIC, PLAYER_RES_MAGIC_BASE},
        {PLAYER_ATT, PLAYER_ATT_BASE},
        {PLAYER_MIN_ATT, PLAYER_MIN_ATT_BASE},
        {PLAYER_CRI, PLAYER_CRI_BASE},
        {PLAYER_CRIPOW, PLAYER_CRIPOW_BASE},
        {PLAYER_DODGE, PLAYER_DODGE_BASE},
    };
    // Copies the slots as they are at this moment, so the place of the call decides what the bases
    // contain.
    for (const auto& [slot, base] : pairs) set(base, get(slot));
}

// Only what acts on the record itself; the battle applies the rest.
void PlayerInfo::calPassiveAddStat() {
    constexpr int firstPassive = 3;
    constexpr int passiveBuffs = 2;
    for (size_t i = firstPassive; i < skills.size(); ++i) {
        // A passive that is still closed adds nothing. For army units the last place is empty and
        // is passed over as well.
        if (skills[i].isEmpty() || !skills[i].canUse()) continue;
        for (int n = 0; n < passiveBuffs; ++n) {
            const BuffInfo& buff = skills[i].buffs[n];
            const bool isOwn = buff.get(BUFF_STAT_TARGET) == BUFF_TARGET_SELF;
            if (isOwn && buff.get(BUFF_STAT_TYPE) != BUFF_NONE) calPassiveSkillStat(buff, *this);
        }
    }
}

void PlayerInfo::capStats() {
    static constexpr int highest[][2] = {
        {PLAYER_CRI, 17000},       {PLAYER_DODGE, 15000},     {PLAYER_RES_MELEE, 18000},
        {PLAYER_RES_RANGE, 18000}, {PLAYER_RES_MAGIC, 18000},
    };
    // Only an upper limit: a dodge of 16200 becomes 15000, and lower values stay as they are.
    for (const auto& [slot, value] : highest) set(slot, std::min(get(slot), value));
}

void PlayerInfo::getUnitEnchantData() {
    const KSExcel& table = DesignTables::table(TABLE_UNIT_ENCHANT);
    // The row depends on class, grade and enchant together, so a change of any of them needs a new
    // calculation. Column 2 is the percentage that calStat adds.
    enchantRow = table.findRow({{0, get(PLAYER_CLASS)}, {1, get(PLAYER_GRADE)}, {4, get(PLAYER_ENCHANT)}});
    if (enchantRow < 0) platform::logAssertion("Classes/Game/PlayerInfo", __func__, __LINE__);
    enchantBonus = table.getInt(enchantRow, 2);
}

// An evolution changes the unit's looks as well.
void PlayerInfo::getUnitEvolutionData() {
    const KSExcel& table = DesignTables::table(TABLE_UNIT_EVOLUTION);
    // Evolution 0 uses the row of the first one. The face and costume that follow come from this
    // row, as the columns that calUnitStat copies have neither.
    evolutionRow = table.findRow({{0, std::max(get(PLAYER_EVOLUTION), 1)}, {1, get(PLAYER_ID)}});
    if (evolutionRow < 0) platform::logAssertion("Classes/Game/PlayerInfo", __func__, __LINE__);
    evolutionBonus = table.getInt(evolutionRow, 2);
    set(PLAYER_COSTUME, table.getInt(evolutionRow, 3));
    set(PLAYER_FACE, table.getInt(evolutionRow, 4));
}
