/*
 * Works out a skill's numbers, price, buffs and texts from the design tables, given its id, class,
 * level and owner. set, paste, setInfoForNet and doLevelup change these and then run calBaseStat,
 * which picks the calculation for the class. A level changed without it would leave price, buffs
 * and unlocking as they were.
 */
#include "Classes/Game/Data/SkillInfo.h"

#include <cmath>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "net/transport/BInPacket.h"

namespace {

// Entries of the string table.
enum InfoText { DAMAGE = 19, DURATION = 30, COOLDOWN = 33 };

constexpr int damageColumn = 11;  // of "active_skill"

std::string toPercent(int ratio) { return app::Format("%.1f%%", ratio / 100.0f); }
std::string toSeconds(int ms) { return app::Format("%.1fs", ms / 1000.0f); }

// A text without the placeholder stays as it is, so callers can offer values that a description
// doesn't use.
void replaceFirst(std::string& text, std::string_view placeholder, float value) {
    const size_t place = text.find(placeholder);
    if (place != text.npos) text.replace(place, placeholder.size(), app::Format("%.1f", value));
}

// Types whose value is an amount instead of a change.
bool isPlainPercent(int buffType) {
    return buffType == BUFF_DAMAGE_REFLECT || buffType == BUFF_HP_ABSORB || buffType == BUFF_DEAD_HEAL;
}

}  // namespace

SkillInfo::SkillInfo() {
    // Makes the slots, all 0, so it has to come before the id is set.
    setStat(SKILL_STATS);
    set(SKILL_ID, -1);
}

// Any id below 1 is stored as -1, the one value isEmpty looks for.
void SkillInfo::set(int id, int skillClass, PlayerInfo* newOwner, int level) {
    const bool empty = id < 1;
    set(SKILL_ID, empty ? -1 : id);
    set(SKILL_CLASS, skillClass);
    set(SKILL_LEVEL, level);
    owner = empty ? nullptr : newOwner;
    calBaseStat();
}

void SkillInfo::paste(const SkillInfo& other) {
    // Takes over just the slots and the text; for a filled skill calBaseStat works out price,
    // buffs and cooldown again.
    static_cast<Stat&>(*this) = other;
    owner = other.owner;
    calBaseStat();
}

void SkillInfo::setInfoForNet(BInPacket& packet) {
    set(SKILL_LEVEL, packet.Get<uint8_t>());
    calBaseStat();
}

void SkillInfo::calBaseStat() {
    if (get(SKILL_ID) < 1) {
        text = "NONE";
        return;
    }
    switch (get(SKILL_CLASS)) {
        case KIND_ACTIVE_SKILL: calActiveStat(); break;
        case KIND_PASSIVE_SKILL: calPassiveStat(); break;
        case KIND_OBJECT_SKILL: calObjectStat(); break;
    }
}

void SkillInfo::calActiveStat() {
    const int id = get(SKILL_ID);
    const int levels = get(SKILL_LEVEL) - 1;
    const auto cell = [id](int column) { return DesignTables::getData(id, column); };

    text = DesignTables::getName(id);
    set(SKILL_ICON, cell(3));
    set(SKILL_UNLOCK_VALUE, cell(5));
    set(SKILL_COOLDOWN, cell(8));
    // Each recalculation also starts the cooldown afresh, whatever was left of it.
    cooldownStart = cooldown = get(SKILL_COOLDOWN) / 1000.0f;

    const int ratio = cell(damageColumn) + levels * cell(12);
    // Column 13 is the lowest damage per 10000 of the full ratio. A ratio of 13000 with 8000 there
    // gives a minimum of 10400 and a spread of 2600. The float keeps a large product from
    // overflowing an int.
    const int minRatio = static_cast<int>(static_cast<float>(ratio) * cell(13) / 10000);
    set(SKILL_DAMAGE_RATIO, ratio);
    set(SKILL_MIN_DAMAGE_RATIO, minRatio);
    set(SKILL_DAMAGE_SPREAD, ratio - minRatio);
    set(SKILL_DURATION, cell(14) + levels * cell(15));

    setLevelUpCost(cell(6) + levels * cell(7));
    // These come last: calBuffs copies SKILL_DURATION and calUnlocked compares SKILL_UNLOCK_VALUE,
    // both set above.
    calBuffs(4);
    calUnlocked();
}

void SkillInfo::calPassiveStat() {
    const int id = get(SKILL_ID);
    const auto cell = [id](int column) { return DesignTables::getData(id, column); };

    text = DesignTables::getName(id);
    set(SKILL_ICON, cell(2));
    set(SKILL_UNLOCK_VALUE, cell(4));
    setLevelUpCost(cell(5) + (get(SKILL_LEVEL) - 1) * cell(6));
    calBuffs(2);
    calUnlocked();
}

// The damage ratio is fixed at 100%, whatever the level. Price and unlocking aren't worked out for
// this class.
void SkillInfo::calObjectStat() {
    const int id = get(SKILL_ID);
    const int growth = DesignTables::getData(id, 3);
    set(SKILL_DURATION, DesignTables::getData(id, 2) + (get(SKILL_LEVEL) - 1) * growth);
    set(SKILL_DAMAGE_RATIO, 10000);
    set(SKILL_DAMAGE_SPREAD, 10000);
    calBuffs(2);
}

void SkillInfo::setLevelUpCost(int gold) {
    levelUp.items.clear();
    levelUp.add(ITEM_GOLD, gold);
}

void SkillInfo::calBuffs(int count) {
    for (int i = 0; i < count; ++i) {
        BuffInfo& buff = buffs[i];
        buff.set(BUFF_STAT_SOURCE_KIND, get(SKILL_CLASS));
        buff.set(BUFF_STAT_SOURCE_ID, get(SKILL_ID));
        buff.set(BUFF_STAT_LEVEL, get(SKILL_LEVEL));
        buff.set(BUFF_STAT_DURATION, get(SKILL_DURATION));  // a passive skill's has its own
        buff.calBaseStat(i);
    }
    // Left by another skill that was here before.
    for (size_t i = count; i < buffs.size(); ++i) buffs[i] = BuffInfo();
}

// What has no owner is always open. The owner decides by itself when it's neither a
// hero nor an army unit.
void SkillInfo::calUnlocked() {
    if (!owner) return set(SKILL_UNLOCKED, 1);

    switch (owner->get(PLAYER_KIND)) {
        // With an unlock value of 10, a hero's skill opens at level 10, not at 9. After the owner
        // has grown, the skill needs calBaseStat again to notice.
        case KIND_HERO: set(SKILL_UNLOCKED, owner->get(PLAYER_LEVEL) >= get(SKILL_UNLOCK_VALUE)); break;
        case KIND_UNIT: set(SKILL_UNLOCKED, owner->get(PLAYER_EVOLUTION) >= get(SKILL_UNLOCK_VALUE)); break;
    }
}

bool SkillInfo::isMaxLevel() const {
    const int maxLevelColumn = get(SKILL_CLASS) == KIND_ACTIVE_SKILL ? 4 : 7;
    return get(SKILL_LEVEL) >= DesignTables::getData(get(SKILL_ID), maxLevelColumn);
}

// The result tells only whether the price is covered. The badge also asks for an open skill below
// its maximum and an owner of a higher level, so with both at level 6 this can return true without
// a badge.
bool SkillInfo::checkCanUpgrade() {
    const bool covered = levelUp.checkCanUpgrade();
    upgradeBadge =
        covered && canUse() && owner && get(SKILL_LEVEL) < owner->get(PLAYER_LEVEL) && !isMaxLevel();
    return covered;
}

void SkillInfo::doLevelup(bool consume) {
    // Pay first, since calBaseStat puts the next level's price into levelUp.
    if (consume) levelUp.doUpgrade();
    add(SKILL_LEVEL, 1);
    calBaseStat();
    UserDataManager::Instance()->checkUpgrade();
}

std::string SkillInfo::getDesc() const {
    std::string desc = DesignTables::getDesc(get(SKILL_ID));
    if (get(SKILL_CLASS) == KIND_ACTIVE_SKILL) {
        replaceFirst(desc, "#ATT#", get(SKILL_DAMAGE_RATIO) / 100.0f);
        replaceFirst(desc, "#MT#", get(SKILL_DURATION) / 1000.0f);
    }

    int number = 0;
    for (const BuffInfo& buff : buffs) {
        const int type = buff.get(BUFF_STAT_TYPE);
        if (type == BUFF_NONE) break;

        const std::string prefix = "#B" + std::to_string(++number);
        const float percent = buff.get(BUFF_STAT_VALUE) / 100.0f;
        replaceFirst(desc, prefix + "_RT#", buff.get(BUFF_STAT_CHANCE) / 100.0f);
        replaceFirst(desc, prefix + "_MT#", buff.get(BUFF_STAT_DURATION) / 1000.0f);
        replaceFirst(desc, prefix + "_PWT#", buff.get(BUFF_STAT_VALUE) / 1000.0f);
        // A change is stored as the new whole, so 12000 reads as 20.0 and 8500 as 15.0, both
        // without a sign. A plain amount of 1500 reads as 15.0.
        replaceFirst(desc, prefix + "_PW#", isPlainPercent(type) ? percent : std::abs(percent - 100));
    }
    return desc;
}

bool SkillInfo::dealsDamage() const {
    // The table's base value must be there as well: a ratio that comes from level growth alone
    // doesn't count.
    return get(SKILL_CLASS) == KIND_ACTIVE_SKILL && get(SKILL_DAMAGE_RATIO) >= 1 &&
           DesignTables::getData(get(SKILL_ID), damageColumn) >= 1;
}

SkillInfo::Info SkillInfo::getInfo() const {
    Info info;
    if (get(SKILL_CLASS) != KIND_ACTIVE_SKILL) return info;

    const auto addLine = [&info](InfoText label, const std::string& value) {
        const char* const lineEnd = info.labels.empty() ? "" : "\n";
        info.labels += lineEnd + KSGraphics::Instance()->getStrData(label);
        info.values += lineEnd + value;
    };
    if (dealsDamage()) addLine(DAMAGE, toPercent(get(SKILL_DAMAGE_RATIO)));
    if (get(SKILL_DURATION) > 0) addLine(DURATION, toSeconds(get(SKILL_DURATION)));
    if (get(SKILL_COOLDOWN) > 0) addLine(COOLDOWN, toSeconds(get(SKILL_COOLDOWN)));
    return info;
}

std::string SkillInfo::getBuffLines() const {
    std::string lines;
    if (get(SKILL_LEVEL) > 0 && dealsDamage()) {
        lines += "\n" + KSGraphics::Instance()->getStrData(DAMAGE) + " " + toPercent(get(SKILL_DAMAGE_RATIO));
    }
    // Buffs are listed from level 2 on; level 1 shows the damage at most, level 0 nothing.
    if (get(SKILL_LEVEL) < 2) return lines;

    for (const BuffInfo& buff : buffs) {
        const std::string desc = buff.getDesc();
        if (!desc.empty()) lines += "\n" + desc;
    }
    return lines;
}
