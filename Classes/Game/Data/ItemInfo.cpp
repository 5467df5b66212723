/*
 * Keeps one piece of gear, whose own state is its id, level, experience and enchant level;
 * calBaseStat() derives the other stats, the name and the options from the tables. It has to run
 * again whenever the id, level or enchant level changes. Upgrades do so through applyChange(),
 * which also lets UserDataManager check for upgrades anew, while addLevelExp() recalculates
 * without that check. The badges are separate: checkCanUpgrade() sets them by comparing the piece
 * with the player's other gear.
 */
#include "Classes/Game/Data/ItemInfo.h"

#include <algorithm>
#include <limits>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/Grades.h"
#include "engine/files/KSFile.h"
#include "net/transport/BInPacket.h"
#include "platform/services/Log.h"

namespace {

// Columns of "hero_gear".
constexpr int nextGradeColumn = 8;
constexpr int valueColumn = 10;  // the main option's

}  // namespace

ItemInfo::ItemInfo() {
    setStat(GEAR_STATS);
    set(GEAR_LEVEL, 1);
}

ItemInfo::ItemInfo(BInPacket& packet) : ItemInfo() { Decode(packet, true); }

void ItemInfo::Decode(BInPacket& packet, bool withExp) {
    constexpr uint32_t most = std::numeric_limits<int>::max();
    uid = packet.Get<uint64_t>();
    // An id of another kind is stored as 0, at which calBaseStat() stops early.
    const int id = packet.Get<int32_t>();
    set(GEAR_ID, DesignTables::getDataKind(id) == KIND_GEAR ? id : 0);  // other tables have other columns
    set(GEAR_LEVEL, packet.Get<uint8_t>());
    // The value is unsigned in the packet, and a plain cast could turn a large one negative. If
    // the packet has no experience, the old value stays.
    if (withExp) set(GEAR_EXP, static_cast<int>(std::min(packet.Get<uint32_t>(), most)));
    set(GEAR_ENCHANT, packet.Get<uint8_t>());
    calBaseStat();
}

void ItemInfo::calBaseStat() {
    const int id = get(GEAR_ID);
    text.clear();
    // Without an id the name is empty, but the stats derived earlier keep their values.
    if (id < 1) return;

    const auto cell = [id](int column) { return DesignTables::getData(id, column); };
    set(GEAR_HERO, cell(3));
    set(GEAR_SPECIAL, cell(4));
    set(GEAR_SLOT, cell(5));
    set(GEAR_TYPE, cell(6));
    set(GEAR_PICTURE, cell(7));
    set(GEAR_GRADE, cell(9));
    set(GEAR_MAX_LEVEL, cell(12));
    set(GEAR_SALE_PRICE, cell(22));

    // The grade picks the colour, so it must have been set by now.
    text.append("<c").append(Grades::getGradeColorString(get(GEAR_GRADE)));
    text.append(">").append(DesignTables::getName(id)).append("</c>");

    // The value grows by column 11 for each level above the first: 100 with a growth of 10 is 140
    // at level 5. The enchant bonus comes on top; getEnchantRT() finds its row by the grade and
    // type set above.
    const int grown = cell(valueColumn) + cell(11) * (get(GEAR_LEVEL) - 1);
    set(GEAR_OPTION_TYPE, setBuffType(DesignTables::getStrData(id, 0)));
    set(GEAR_OPTION_VALUE, grown + getEnchantRT());
    calOptions();
    setUpgradeItemInfo();
    getExp();
}

void ItemInfo::calOptions() {
    const int id = get(GEAR_ID);
    // String column 0 is the main option's, so these start at 1. Option 0 takes its target and
    // value from columns 13 and 14, option 3 from 19 and 20.
    for (int i = 0; i < static_cast<int>(options.size()); ++i) {
        BuffInfo& option = options[i];
        option.set(BUFF_STAT_SOURCE_KIND, KIND_GEAR);
        option.set(BUFF_STAT_TYPE, setBuffType(DesignTables::getStrData(id, i + 1)));
        // Without a type the target and value stay unread, and getOptionText() passes over the
        // option.
        if (option.get(BUFF_STAT_TYPE) != BUFF_NONE) {
            option.set(BUFF_STAT_TARGET, DesignTables::getData(id, 13 + 2 * i));
            option.set(BUFF_STAT_VALUE, DesignTables::getData(id, 14 + 2 * i));
        }
        option.calBaseStat(0);
    }
}

void ItemInfo::setUpgradeItemInfo() {
    const int row = getItemEnchantRow();
    const KSExcel& table = DesignTables::table(TABLE_GEAR_ENCHANT);
    enchant.read(table, row, 1, 1);
    protectedEnchant.read(table, row, 4, 4);
    set(GEAR_MAX_ENCHANT, table.getInt(row, 3));
}

// The enchant level is part of the key, so each step moves to another row with its own materials
// and rate. If no row matches, that is logged and the negative row goes back to the caller.
int ItemInfo::getItemEnchantRow() const {
    const int row = DesignTables::table(TABLE_GEAR_ENCHANT)
                        .findRow({{0, get(GEAR_GRADE)}, {1, get(GEAR_TYPE)}, {2, get(GEAR_ENCHANT)}});
    if (row < 0) platform::logAssertion("Classes/Game/ItemInfo", __func__, __LINE__);
    return row;
}

int ItemInfo::getEnchantRT() const {
    constexpr int flatType = 2;  // its bonus doesn't depend on the option's value
    const int rate = DesignTables::table(TABLE_GEAR_ENCHANT).getInt(getItemEnchantRow(), 4);
    // A rate of 5 gives a flat 500 here. For other types it is a percentage of the ungrown value
    // in column 10: 5 on 250 gives 12, rounded down.
    if (get(GEAR_TYPE) == flatType) return rate * 100;
    return rate * DesignTables::getData(get(GEAR_ID), valueColumn) / 100;
}

std::string ItemInfo::getOptionText() const {
    std::string lines = getBuffTypeDesc(get(GEAR_OPTION_TYPE), get(GEAR_OPTION_VALUE));
    for (const BuffInfo& option : options) {
        if (option.get(BUFF_STAT_TYPE) != BUFF_NONE) lines += "\n" + option.getDesc();
    }
    return lines;
}

void ItemInfo::paste(const ItemInfo& other) {
    // Only the Stat part is assigned. Options and upgrade materials follow from it in
    // calBaseStat(), and the badges aren't taken over.
    static_cast<Stat&>(*this) = other;
    uid = other.uid;
    wearer = other.wearer;
    calBaseStat();
}

void ItemInfo::copyTo(ItemInfo& other) const {
    // The experience isn't copied, so the other piece keeps its own.
    for (const int slot : {GEAR_ID, GEAR_LEVEL, GEAR_ENCHANT}) other.set(slot, get(slot));
    other.calBaseStat();
}

int ItemInfo::getTotalExp(int level) const {
    const int grade = get(GEAR_GRADE);
    if (level < 1) return 0;
    // The grade weighs more than the level: grade 2 at level 3 needs 9 * 50 * 2 + 4 * 3000 + 300 =
    // 13200.
    return (grade + 1) * (grade + 1) * 50 * (level - 1) + grade * grade * 3000 + 300;
}

int ItemInfo::getExp() {
    levelSpan = getTotalExp(get(GEAR_LEVEL));
    levelExp = get(GEAR_EXP);
    return levelExp;
}

int ItemInfo::addLevelExp(int amount) {
    const int oldLevel = get(GEAR_LEVEL);
    int level = oldLevel;
    // The sum is taken in 64 bits so that it can't overflow. At grade 0 the first two levels take
    // 300 and 350, so 700 on an empty level 1 leads to level 3 with 50 left. Taking the 700 back
    // returns to level 1 with 0; what is still missing there is dropped.
    int64_t exp = int64_t{get(GEAR_EXP)} + amount;
    while (amount > 0 && exp >= getTotalExp(level)) exp -= getTotalExp(level++);
    while (amount < 0 && exp < 0 && level > 1) exp += getTotalExp(--level);
    set(GEAR_LEVEL, level);
    set(GEAR_EXP, static_cast<int>(std::max<int64_t>(exp, 0)));

    // The derived stats depend on the level but not on the experience. The gauge values need a
    // refresh either way.
    if (level != oldLevel) calBaseStat();
    getExp();
    return std::max(level - oldLevel, 0);
}

void ItemInfo::doLevelup() {
    add(GEAR_LEVEL, 1);
    applyChange();
}

void ItemInfo::doEnchant(int steps, bool protectedTry, bool consume) {
    // Has to come before applyChange(), which reads the materials of the new enchant level into
    // the same lists.
    if (consume) (protectedTry ? protectedEnchant : enchant).doUpgrade();
    add(GEAR_ENCHANT, steps);
    applyChange();
}

void ItemInfo::doEnchantDown(bool protectedTry, bool consume) {
    if (consume) {
        (protectedTry ? protectedEnchant : enchant).doUpgrade();
        // A level is lost only by an unprotected try that consumes, and never below 0.
        if (!protectedTry && get(GEAR_ENCHANT) > 0) add(GEAR_ENCHANT, -1);
    }
    applyChange();
}

void ItemInfo::applyChange() {
    calBaseStat();
    UserDataManager::Instance()->checkUpgrade();
}

void ItemInfo::checkCanUpgrade() {
    // The checks below only set what applies, so old results must go first.
    comparison = SAME;
    levelUpBadge = enchantBadge = evolutionBadge = betterThanWorn = false;
    if (wearer) {
        checkWorn();
    } else {
        compareWithWorn();
    }
    upgradeBadge = levelUpBadge || enchantBadge || evolutionBadge || betterThanWorn;
}

void ItemInfo::checkWorn() {
    // Looks through the player's gear for another piece that nobody wears and that meets the
    // condition.
    const auto anyUnworn = [this](const auto& fits) {
        const auto& gear = UserDataManager::Instance()->gear;
        return std::any_of(gear.begin(), gear.end(), [&](const auto& other) {
            return !other->wearer && other.get() != this && fits(*other);
        });
    };
    const auto isMaxLevel = [](const ItemInfo& item) {
        return item.get(GEAR_LEVEL) == item.get(GEAR_MAX_LEVEL);
    };

    enchantBadge = enchant.checkCanUpgrade();
    levelUpBadge = get(GEAR_LEVEL) < get(GEAR_MAX_LEVEL) &&
                   anyUnworn([&](const ItemInfo& other) { return other.get(GEAR_TYPE) == get(GEAR_TYPE); });
    // To rise, the piece must be at its highest level and name a next grade. It also takes an
    // unworn piece of the same slot and grade that is at its highest level too.
    const bool canRise = isMaxLevel(*this) && DesignTables::getData(get(GEAR_ID), nextGradeColumn) > 0;
    evolutionBadge = canRise && anyUnworn([&](const ItemInfo& other) {
                         return other.get(GEAR_SLOT) == get(GEAR_SLOT) &&
                                other.get(GEAR_GRADE) == get(GEAR_GRADE) && isMaxLevel(other);
                     });
}

void ItemInfo::compareWithWorn() {
    const PlayerInfo* const hero = UserDataManager::Instance()->findHero(get(GEAR_HERO));
    const int slot = get(GEAR_SLOT);
    // The slot is an index into the hero's gear, and a missing table value can make it -1. The
    // comparison then stays SAME.
    if (!hero || slot < 0 || slot >= slots) return;

    const ItemInfo* const worn = hero->gear[slot];
    // Only the main option counts. An empty slot makes any piece better, and equal values stay
    // SAME.
    if (!worn || get(GEAR_OPTION_VALUE) > worn->get(GEAR_OPTION_VALUE)) {
        comparison = BETTER;
        betterThanWorn = true;
    } else if (get(GEAR_OPTION_VALUE) < worn->get(GEAR_OPTION_VALUE)) {
        comparison = WORSE;
    }
}

void ItemInfo::save(ByteBuffer& buffer) const {
    // load() must go through the same stats in the same order. The rest isn't written, since
    // calBaseStat() derives it again after loading.
    for (const int slot : {GEAR_ID, GEAR_LEVEL, GEAR_ENCHANT}) {
        KSFile::Instance()->fsWriteSint32(buffer, get(slot));
    }
}

void ItemInfo::load(const ByteBuffer& buffer) {
    for (const int slot : {GEAR_ID, GEAR_LEVEL, GEAR_ENCHANT}) {
        set(slot, KSFile::Instance()->fsReadSint32(buffer));
    }
    calBaseStat();
}
