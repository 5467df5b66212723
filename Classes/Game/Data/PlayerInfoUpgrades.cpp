/*
 * Prices and carries out upgrades for heroes, units, vehicles and base parts, and decides which
 * badges light up. setUpgradeItemInfo fills the cost lists for the present state, and the can and
 * check methods weigh these against what the account holds. The do methods pay from the lists if
 * told to, raise the number and then recompute the stats.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "engine/text/KSUtil.h"

namespace {

// Columns of "hero".
constexpr int unlockStageColumn = 31;  // 0: it can't be unlocked
constexpr int jewelPriceColumn = 32;   // before that stage is cleared

}  // namespace

// Goes through the account levels in table order and takes the first row whose list in column 1
// names the id. 0 means that no row does.
int PlayerInfo::findUnlockLevel(int id) {
    const KSExcel& levels = DesignTables::table(TABLE_ACCOUNT_LEVEL);
    for (int row = 0; row < levels.rowCount(); ++row) {
        for (int i = 0; i < levels.getCountInString(row, 1); ++i) {
            if (levels.getIntInString(row, 1, i) == id) return levels.getInt(row, 0);
        }
    }
    return 0;
}

void PlayerInfo::setUpgradeItemInfo() {
    // Cleared first, since the early returns below rely on empty lists for whatever has no price.
    // A hero matches no case and leaves with all of them empty.
    levelUp = {};
    enchant = {};
    evolution = {};
    unlockLevel = 0;

    const int id = get(PLAYER_ID);
    const bool owned = get(PLAYER_OWNED) != 0;
    switch (get(PLAYER_KIND)) {
        case KIND_UNIT:
            if (get(PLAYER_CLASS) == 0) return;
            // It stays: a new unit is paid for when the server has already made it the player's.
            levelUp.add(DesignTables::getDataInStr(id, 2, 0), DesignTables::getDataInStr(id, 3, 0));
            // From here on enchant and evolution stay empty for a unit that isn't owned, so
            // isMaxGrade and isMaxEvolution answer true for it.
            if (!owned) return;
            enchant.read(DesignTables::table(TABLE_UNIT_ENCHANT), enchantRow, 0, 1);
            evolution.read(DesignTables::table(TABLE_UNIT_EVOLUTION), evolutionRow, 0, 1);
            return;
        case KIND_VEHICLE:
            if (owned) setLevelUpItems(2);
            return;
        case KIND_BASE_UNIT:
        case KIND_BASE_BUILDING:
        case KIND_GOLD_STORAGE:
            if (owned) {
                setLevelUpItems(get(PLAYER_KIND) == KIND_BASE_UNIT ? 2 : 1);
            } else {
                unlockLevel = findUnlockLevel(id);
            }
            return;
    }
}

// Three lists side by side: items, amounts, and what each level adds to these.
void PlayerInfo::setLevelUpItems(int firstColumn) {
    const int id = get(PLAYER_ID);
    for (int i = 0; i < DesignTables::getDataCountInStr(id, firstColumn); ++i) {
        const int growth = DesignTables::getDataInStr(id, firstColumn + 2, i);
        const int amount = DesignTables::getDataInStr(id, firstColumn + 1, i);
        // Level 1 pays the plain amount. With amount 100 and growth 20, level 3 pays 100 + (3 - 1)
        // * 20 = 140.
        levelUp.add(DesignTables::getDataInStr(id, firstColumn, i),
                    amount + (get(PLAYER_LEVEL) - 1) * growth);
    }
}

void PlayerInfo::doLevelUp(bool consume) {
    // Pay while levelUp still holds the price for the level being left.
    if (consume) levelUp.doUpgrade();
    add(PLAYER_LEVEL, 1);
    calBaseStat(1);
    UserDataManager::Instance()->checkUpgrade();
}

void PlayerInfo::doEnchant(bool consume) {
    constexpr int raisesGradeColumn = 3;
    if (enchant.isEmpty()) return;

    if (consume) enchant.doUpgrade();
    // The row of the step being taken tells how it counts: a 1 turns grade 2, enchant 3 into grade
    // 3, enchant 0. Otherwise only the enchant number grows.
    if (DesignTables::table(TABLE_UNIT_ENCHANT).getInt(enchantRow, raisesGradeColumn) == 1) {
        set(PLAYER_ENCHANT, 0);
        add(PLAYER_GRADE, 1);
    } else {
        add(PLAYER_ENCHANT, 1);
    }
    calBaseStat(1);
    UserDataManager::Instance()->checkUpgrade();
}

void PlayerInfo::doEvolution(bool consume) {
    if (evolution.isEmpty()) return;

    if (consume) evolution.doUpgrade();
    add(PLAYER_EVOLUTION, 1);
    calBaseStat(1);
    if (consume) UserDataManager::Instance()->checkUpgrade();
}

void PlayerInfo::doOpen(bool consume) {
    constexpr int firstEvolutionColumn = 6;
    UserDataManager& account = *UserDataManager::Instance();
    const int id = get(PLAYER_ID);
    if (get(PLAYER_KIND) == KIND_UNIT) {
        // For a unit not yet owned, setUpgradeItemInfo has put the opening price into levelUp.
        if (consume) levelUp.doUpgrade();
        set(PLAYER_EVOLUTION, DesignTables::getData(id, firstEvolutionColumn));
    } else if (get(PLAYER_KIND) == KIND_HERO) {
        const int stage = DesignTables::getData(id, unlockStageColumn);
        if (stage <= 0) return;
        // Jewels pay for opening early; once the stage is cleared the hero is free. canOpen weighs
        // the same two ways and is to be asked first.
        if (consume && !account.isChapterStageClear(stage)) {
            account.add(ACCOUNT_JEWEL, -DesignTables::getData(id, jewelPriceColumn));
        }
    }
    set(PLAYER_OWNED, 1);
    calBaseStat(1);
    account.checkUpgrade();
}

bool PlayerInfo::canLevelup() { return !isMaxLevel() && levelUp.canUpgrade(); }

bool PlayerInfo::canOpen() {
    if (get(PLAYER_KIND) == KIND_UNIT) return levelUp.canUpgrade();
    if (get(PLAYER_KIND) != KIND_HERO) return false;

    UserDataManager& account = *UserDataManager::Instance();
    const int stage = DesignTables::getData(get(PLAYER_ID), unlockStageColumn);
    if (stage <= 0) return false;
    if (account.isChapterStageClear(stage)) return true;
    return account.addJewel(-DesignTables::getData(get(PLAYER_ID), jewelPriceColumn), true);
}

int PlayerInfo::getOpenCost() const { return get(PLAYER_KIND) == KIND_HERO ? -1 : 0; }

bool PlayerInfo::isMaxLevel() const {
    const auto reaches = [this](int column) {
        return get(PLAYER_LEVEL) >= DesignTables::getData(get(PLAYER_ID), column);
    };
    switch (get(PLAYER_KIND)) {
        case KIND_VEHICLE:
        case KIND_GOLD_STORAGE: return reaches(5);
        case KIND_BASE_BUILDING: return reaches(4);
        default: return false;
    }
}

bool PlayerInfo::isMaxGrade() const {
    switch (get(PLAYER_KIND)) {
        case KIND_HERO:
        case KIND_UNIT:
        case KIND_VEHICLE: return enchant.isEmpty();
        case KIND_BASE_BUILDING: return true;
        default: return false;
    }
}

bool PlayerInfo::isMaxEvolution() const {
    const bool evolves = get(PLAYER_KIND) == KIND_HERO || get(PLAYER_KIND) == KIND_UNIT;
    return !evolves || evolution.isEmpty();
}

// Being level with the account is already the limit: at account level 20, a level of 19 is below
// it and 20 is at it.
bool PlayerInfo::isLevelUpLimit() const {
    return get(PLAYER_LEVEL) >= UserDataManager::Instance()->get(ACCOUNT_LEVEL);
}

// One running number across grades: grade 2 with enchant 3 gives 2 * 4 + 3 = 11, and grade 3 with
// enchant 0 goes on with 12.
int PlayerInfo::getEnchantCount() const { return get(PLAYER_GRADE) * 4 + get(PLAYER_ENCHANT); }

bool PlayerInfo::checkCanUpgrade() {
    // The checks below add to gearBadge and skillBadge with |=, so old values must go first. What
    // isn't owned shows its badge for opening through levelUpBadge. A vehicle has no case and ends
    // without a badge.
    levelUpBadge = enchantBadge = evolutionBadge = gearBadge = skillBadge = false;
    if (get(PLAYER_OWNED) == 0) {
        levelUpBadge = checkCanOpen();
        return upgradeBadge = levelUpBadge;
    }

    newGearBadge = false;
    switch (get(PLAYER_KIND)) {
        case KIND_HERO: checkHeroBadges(); break;
        case KIND_UNIT: checkUnitBadges(); break;
        case KIND_BASE_BUILDING:
        case KIND_BASE_UNIT:
        case KIND_GOLD_STORAGE: levelUpBadge = checkBaseLevelUp(); break;
    }
    upgradeBadge = levelUpBadge || enchantBadge || evolutionBadge || gearBadge || skillBadge;
    return upgradeBadge;
}

// Stricter than canOpen for a hero: only a cleared stage lights the badge, not enough jewels to
// open early.
bool PlayerInfo::checkCanOpen() {
    if (get(PLAYER_KIND) != KIND_HERO) return levelUp.checkCanUpgrade();

    const int stage = DesignTables::getData(get(PLAYER_ID), unlockStageColumn);
    return stage > 0 && UserDataManager::Instance()->isChapterStageClear(stage);
}

void PlayerInfo::checkHeroBadges() {
    levelUpBadge = !isLevelUpLimit();
    checkSkillBadges();
    for (ItemInfo* item : gear) {
        if (!item) continue;
        item->checkCanUpgrade();
        gearBadge |= item->upgradeBadge;
    }

    const auto& items = UserDataManager::Instance()->gear;
    newGearBadge = std::any_of(items.begin(), items.end(), [this](const auto& item) {
        return item->betterThanWorn && item->get(GEAR_HERO) == get(PLAYER_ID);
    });
}

void PlayerInfo::checkUnitBadges() {
    constexpr int firstExpItem = 69001;
    constexpr int lastExpItem = 69005;
    const UserDataManager& account = *UserDataManager::Instance();
    // One held item of the range is enough, so the loop ends at the first. At the level limit it
    // doesn't start and the badge stays off.
    for (int item = firstExpItem; item <= lastExpItem && !isLevelUpLimit() && !levelUpBadge; ++item) {
        levelUpBadge = account.getItemAmount(item) > 0;
    }
    enchantBadge = enchant.checkCanUpgrade();
    evolutionBadge = evolution.checkCanUpgrade();
    checkSkillBadges();
}

void PlayerInfo::checkSkillBadges() {
    for (SkillInfo& skill : skills) {
        skill.checkCanUpgrade();
        skillBadge |= skill.upgradeBadge;
    }
}

// No part of the base outgrows the main building.
bool PlayerInfo::checkBaseLevelUp() {
    if (isMaxLevel()) return false;
    const PlayerInfo* const mainBase = UserDataManager::Instance()->findUnit(OBJECT_OWN_BASE);
    // The main building must not be measured against itself, or it could never rise, its level
    // being equal to its own. When none is found, there is no such limit.
    const bool isLimited = mainBase && mainBase != this;
    if (isLimited && get(PLAYER_LEVEL) >= mainBase->get(PLAYER_LEVEL)) return false;
    return levelUp.checkCanUpgrade();
}
