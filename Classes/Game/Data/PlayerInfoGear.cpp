/*
 * Puts gear on and off a hero and turns its options into stats and looks. A slot of the record and
 * the wearer of the piece point at each other, and both ends are changed together. calBaseStat
 * leads to calEquipItemAddStat, which first sums the options by type in gearBonus and then applies
 * each type once through the table of effects. The sums are then rewritten into the form that is
 * shown, so they can't be applied a second time without starting from zero again.
 */
#include <algorithm>

#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "platform/services/Log.h"

namespace {

constexpr int unchanged = 10000;  // an option's value that adds nothing

// The set that a piece counts for, -1 for none. A costume is named by this number.
int costumeSet(const ItemInfo* item) {
    // Keeps special sets apart from plain grades: a special piece of grade 4 counts for set 104, a
    // plain one for set 4. Special pieces below grade 3 or above 5 count for none.
    constexpr int firstSpecialSet = 100;
    if (!item) return -1;

    const int grade = item->get(GEAR_GRADE);
    if (item->get(GEAR_SPECIAL) != 1) return grade;
    return grade >= 3 && grade <= 5 ? firstSpecialSet + grade : -1;
}

// Options per 10000 add what lies above 10000, the others their value.
constexpr bool isRatio(int type) {
    return type <= BUFF_DAMAGE || (type >= BUFF_RES_ALL_ATTACK && type <= BUFF_HP_ABSORB) ||
           (type >= BUFF_RES_STUN && type <= BUFF_RES_FREEZE) || type == BUFF_MV_SPEED;
}

enum class Way { Nothing, Add, Scale, AddAttack };

// What stays in the record's list of bonuses for the hero screen.
enum class Shown { Ratio, Sum, Nothing };

// What all options of one type together do to a hero.
struct GearEffect {
    int type;
    Way way;
    int slot;
    Shown shown = Shown::Ratio;
};

// In the order in which they count.
constexpr GearEffect gearEffects[] = {
    {BUFF_MAXHP, Way::Scale, PLAYER_MAXHP},
    {BUFF_ATT, Way::Scale, PLAYER_ATT},
    {BUFF_MELEE_ATT, Way::Scale, PLAYER_ATT},
    {BUFF_RANGE_ATT, Way::Scale, PLAYER_ATT},
    {BUFF_MAGIC_ATT, Way::Scale, PLAYER_ATT},
    {BUFF_DEF, Way::Scale, PLAYER_DEF},
    {BUFF_CRI, Way::Add, PLAYER_CRI},
    {BUFF_CRIPOW, Way::Add, PLAYER_CRIPOW},
    {BUFF_DODGE, Way::Add, PLAYER_DODGE},
    {BUFF_SPEED, Way::Add, PLAYER_ATT_SPEED},
    {BUFF_DAMAGE, Way::Add, PLAYER_DAMAGE},
    {BUFF_RES_ALL_ATTACK, Way::Nothing, 0},
    {BUFF_RES_MELEE_ATTACK, Way::Add, PLAYER_RES_MELEE},
    {BUFF_RES_RANGE_ATTACK, Way::Add, PLAYER_RES_RANGE},
    {BUFF_RES_MAGIC_ATTACK, Way::Add, PLAYER_RES_MAGIC},
    {BUFF_DAMAGE_REFLECT, Way::Add, PLAYER_DAMAGE_REFLECT, Shown::Sum},
    {BUFF_HP_ABSORB, Way::Add, PLAYER_HP_ABSORB, Shown::Sum},
    {BUFF_RES_STUN, Way::Add, PLAYER_RES_STUN},
    {BUFF_RES_CONFUSE, Way::Add, PLAYER_RES_CONFUSE},
    {BUFF_RES_FREEZE, Way::Add, PLAYER_RES_FREEZE},
    {BUFF_I_ATT, Way::AddAttack, PLAYER_ATT, Shown::Nothing},
    {BUFF_I_DEF, Way::Add, PLAYER_DEF, Shown::Nothing},
    {BUFF_I_DAMAGE, Way::Add, PLAYER_EXTRA_DAMAGE, Shown::Sum},
    {BUFF_MV_SPEED, Way::Scale, PLAYER_MOVE_SPEED, Shown::Sum},
};

int shownBonus(Shown shown, int sum) {
    switch (shown) {
        case Shown::Ratio: return unchanged + sum;
        case Shown::Sum: return sum;
        default: return 0;
    }
}

int scaled(int value, int ratio) { return static_cast<int>(static_cast<float>(value) * ratio / 10000); }

void scale(Stat& stats, int slot, int ratio) {
    // What hangs on the slot follows it. An attack of 1000 at 10800 becomes 1080; with a lowest
    // ratio of 8000 the lowest attack is then 864 and the spread 216. A higher maximum also fills
    // up the HP.
    stats.set(slot, scaled(stats.get(slot), ratio));
    if (slot == PLAYER_MAXHP) stats.set(PLAYER_HP, stats.get(PLAYER_MAXHP));
    if (slot == PLAYER_ATT) {
        stats.set(PLAYER_MIN_ATT, scaled(stats.get(PLAYER_ATT), stats.get(PLAYER_MIN_ATT_RATIO)));
        stats.set(PLAYER_ATT_SPREAD, stats.get(PLAYER_ATT) - stats.get(PLAYER_MIN_ATT));
    }
}

void apply(const GearEffect& effect, int sum, Stat& stats) {
    switch (effect.way) {
        case Way::Nothing: break;
        case Way::Add: stats.add(effect.slot, sum); break;
        case Way::Scale: scale(stats, effect.slot, unchanged + sum); break;
        case Way::AddAttack:
            for (const int slot : {PLAYER_ATT, PLAYER_MIN_ATT, PLAYER_ATT_SPREAD}) stats.add(slot, sum);
            break;
    }
}

// Some options help only one kind of attack.
bool helps(int type, int attackType) {
    if (type < BUFF_MELEE_ATT || type > BUFF_MAGIC_ATT) return true;
    // Works because the three types follow one another in the order of PLAYER_ATT_TYPE: melee,
    // ranged, magic.
    return type - BUFF_MELEE_ATT == attackType;
}

}  // namespace

void PlayerInfo::addGear(ItemInfo* item, bool recalculate) {
    const int slot = item->get(GEAR_SLOT);
    if (slot < 0 || slot >= ItemInfo::slots) {
        platform::logAssertion("Classes/Game/PlayerInfo", __func__, __LINE__);
        return;
    }

    // The old piece lets go before the new one is linked. In this order, putting on the piece that
    // is already in the slot leaves it linked too.
    if (gear[slot]) gear[slot]->wearer = nullptr;
    gear[slot] = item;
    item->wearer = this;
    // A caller that puts on several pieces passes false and calculates once at the end. The
    // costume comes after the calculation, which sets the face back to the one in the hero's own
    // row.
    if (recalculate) calBaseStat(1);
    doSetCostumeIdx();
}

void PlayerInfo::removeGear(ItemInfo* item) {
    // Looks for the piece itself and not for its slot, so a piece that isn't worn here changes no
    // slot.
    std::replace(gear.begin(), gear.end(), item, static_cast<ItemInfo*>(nullptr));
    item->wearer = nullptr;
    calBaseStat(1);
    doSetCostumeIdx();
}

void PlayerInfo::doSetCostumeIdx() {
    if (get(PLAYER_KIND) != KIND_HERO) {
        set(PLAYER_COSTUME, 0);
        return;
    }

    constexpr int piecesForCostume = 3;
    std::array<int, ItemInfo::slots> sets{};
    std::transform(gear.begin(), gear.end(), sets.begin(), costumeSet);
    // Starting at 0 keeps out pieces that count for no set, as they have -1. Of the sets with
    // enough pieces the highest number wins: three special pieces of grade 3 give 103 and beat
    // three plain ones of grade 5. With no full set, the row for 0 is looked up.
    int best = 0;
    for (const int set : sets) {
        if (set > best && std::count(sets.begin(), sets.end(), set) >= piecesForCostume) best = set;
    }

    const KSExcel& costumes = DesignTables::table(TABLE_HERO_COSTUME);
    const int row = costumes.findRow({{0, get(PLAYER_ID)}, {1, best}});
    set(PLAYER_COSTUME, costumes.getInt(row, 2));
    if (row >= 0) set(PLAYER_FACE, costumes.getInt(row, 3));
}

void PlayerInfo::addGearOption(int type, int value) {
    if (type < 0 || type >= BUFF_TYPES) return;
    // Two ratios of 10500 and 10300 add up to 800, so the stat is scaled once by 10800 and not by
    // one ratio after the other.
    gearBonus[type] += isRatio(type) ? value - unchanged : value;
}

void PlayerInfo::calEquipItemAddStat() {
    if (get(PLAYER_KIND) != KIND_HERO) return;

    for (const ItemInfo* item : gear) {
        if (!item) continue;
        addGearOption(item->get(GEAR_OPTION_TYPE), item->get(GEAR_OPTION_VALUE));
        for (const BuffInfo& option : item->options) {
            addGearOption(option.get(BUFF_STAT_TYPE), option.get(BUFF_STAT_VALUE));
        }
    }

    // Flat attack and defence come after the ratios in the table and are therefore not scaled by
    // them. Different types that scale one stat do multiply: BUFF_ATT first, then the one for the
    // hero's kind of attack.
    for (const GearEffect& effect : gearEffects) {
        int& bonus = gearBonus[effect.type];
        // A type without a bonus stays 0 in the list. One that is for another kind of attack also
        // adds nothing, but is shown as 10000.
        if (bonus == 0) continue;

        if (!helps(effect.type, get(PLAYER_ATT_TYPE))) bonus = 0;
        if (bonus != 0) apply(effect, bonus, *this);
        bonus = shownBonus(effect.shown, bonus);
    }
}

int PlayerInfo::getItemEnchantCount() const {
    int count = 0;
    for (const ItemInfo* item : gear) count += item ? item->getEnchantCount() : 0;
    return count;
}

int PlayerInfo::getItemEvolutionCount() const {
    int count = 0;
    for (const ItemInfo* item : gear) count += item ? item->getEvolutionCount() : 0;
    return count;
}
