/*
 * Raises the account and VIP levels and works out what they open. addAccountExp adds the
 * experience, setAccount turns it into a level with its grade, stamina and open battle contents,
 * and checkAccountOpenContents then lists and grants what the new level brings. canBattleContents
 * tells whether a content can be entered now and refills its entries through hasEntries once its
 * timer has run out. Those refills use the limits that setVIP copies from the VIP table into the
 * account, apart from the fixed number of camp tickets.
 */
#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/files/KSExcel.h"

namespace {

enum LevelColumn { LEVEL_EXP = 1, LEVEL_STAMINA = 2, LEVEL_GRADE = 3 };
// Used with the InString readers, apart from the LevelColumn numbers: the first counts a row's
// opened codes, the second reads them.
enum LevelText { LEVEL_OPENED_FIELDS = 0, LEVEL_OPENED = 1 };
enum ContentColumn { CONTENT_KEY = 1, CONTENT_LEVEL = 2 };
enum VipColumn { VIP_LEVEL = 0, VIP_EXP = 1 };

constexpr int campTickets = 10;  // a day
constexpr int invasions = 10;

// By their place in the account.
constexpr std::array contentKeys = {CONTENT_HERO_BATTLE, CONTENT_BOSS_DUNGEON, CONTENT_WORLD_BOSS,
                                    CONTENT_CAMP_BATTLE, CONTENT_WARIGARI,     CONTENT_OTHER,
                                    CONTENT_INFINITY};

// What a VIP level allows: the table's column and the account's slot.
constexpr std::pair<int, eAccountStat> vipValues[] = {
    {2, ACCOUNT_STAGE_RESETS},    {3, ACCOUNT_FINISH_MAX},   {5, ACCOUNT_WORLD_BOSS_MAX},
    {6, ACCOUNT_HERO_BATTLE_MAX}, {7, ACCOUNT_WARIGARI_MAX}, {8, ACCOUNT_BOSS_DUNGEON_MAX},
};

// -1 for a key that isn't one of them.
int contentIndex(int key) {
    // The result is also the index into contents, so the order of contentKeys can't change alone.
    const auto found = std::ranges::find(contentKeys, key);
    return found == contentKeys.end() ? -1 : static_cast<int>(found - contentKeys.begin());
}

// Codes of items that unlock army units.
bool isUnitUnlockItem(int code) { return code > 66000 && code < 67000; }

// One matching entry is enough; the record's other upgrade items are not looked at.
bool isUnlockedBy(const PlayerInfo& record, int itemCode, int held) {
    return std::ranges::any_of(record.levelUp.items, [=](const UpgradeItem& item) {
        return item.itemId == itemCode && item.required <= held;
    });
}

}  // namespace

// ---- The account's level ----

int UserDataManagerBase::getExp(int level) const {
    // Level 1 is row 0. The value is what it takes to leave that level, not a running total.
    return DesignTables::table(TABLE_ACCOUNT_LEVEL).getInt(level - 1, LEVEL_EXP);
}

// Goes up by one level at most in a call. With 100 needed and 130 held, the level rises and 30
// stay. At the table's last level the experience just adds up.
void UserDataManagerBase::setAccount() {
    const KSExcel& levels = DesignTables::table(TABLE_ACCOUNT_LEVEL);
    const int expNeeded = getExp(get(ACCOUNT_LEVEL));
    if (get(ACCOUNT_EXP) >= expNeeded && get(ACCOUNT_LEVEL) < levels.rowCount()) {
        add(ACCOUNT_EXP, -expNeeded);
        add(ACCOUNT_LEVEL, 1);
    }

    const int level = get(ACCOUNT_LEVEL);
    if (level >= 1 && level <= levels.rowCount()) {
        set(ACCOUNT_GRADE, levels.getInt(level - 1, LEVEL_GRADE));
        set(ACCOUNT_MAX_STAMINA, levels.getInt(level - 1, LEVEL_STAMINA));
    }

    // They never close again.
    const KSExcel openLevels("content_open");
    for (int row = 0; row < openLevels.rowCount(); row++) {
        const int key = openLevels.getInt(row, CONTENT_KEY);
        const int openLevel = openLevels.getInt(row, CONTENT_LEVEL);
        // The opening level is stored for every row, reached or not, so that
        // getBattleContentsOpenLevel can also answer for closed contents.
        setBattleContentOpenLevel(key, openLevel);
        if (level >= openLevel) setBattleContentsOpen(key, true);
    }
}

// Returns whether the level rose. The values from before are kept first, because setAccount
// changes level, grade and experience at once.
bool UserDataManagerBase::addAccountExp(int amount) {
    const int level = get(ACCOUNT_LEVEL);
    const int grade = get(ACCOUNT_GRADE);
    const int exp = get(ACCOUNT_EXP);
    levelUp = gradeUp = false;
    levelBefore = static_cast<float>(level);
    expBefore = static_cast<float>(exp);
    expPerSecond = static_cast<float>(amount);

    add(ACCOUNT_EXP, amount);
    setAccount();
    if (get(ACCOUNT_LEVEL) == level) return false;

    checkAccountOpenContents();
    // On a rise only the part that filled the old level counts: from 80 of 100, a gain of 50 gives
    // 20 here and leaves 30 in the account.
    expPerSecond = static_cast<float>(getExp(level) - exp);
    gradeUp = get(ACCOUNT_GRADE) != grade;
    // Only one of the two flags is set: a rise that also changes the grade counts as gradeUp
    // alone.
    levelUp = !gradeUp;
    return true;
}

// ---- What opens ----

void UserDataManagerBase::checkAccountOpenContents() {
    const KSExcel& levels = DesignTables::table(TABLE_ACCOUNT_LEVEL);
    const int row = get(ACCOUNT_LEVEL) - 1;
    for (int i = 0; i < levels.getCountInString(row, LEVEL_OPENED_FIELDS); i++) {
        const int code = levels.getIntInString(row, LEVEL_OPENED, i);
        openContents.push_back(code);

        const int kind = DesignTables::getDataKind(code);
        if (kind == KIND_GOLD_STORAGE) {
            setRemainTime(TIMER_GOLD_HARVEST);
            setRemainTime(TIMER_GOLD_STORAGE);
        }
        // Only these kinds are looked up and granted. Other codes are just listed, and findPlayer
        // isn't called for kinds that it would log as an error.
        const bool isObject =
            kind == KIND_BASE_BUILDING || kind == KIND_BASE_UNIT || kind == KIND_GOLD_STORAGE;
        if (PlayerInfo* const record = isObject ? findPlayer(code) : nullptr) {
            record->set(PLAYER_OWNED, 1);
            record->calBaseStat(1);
            record->isNew = true;
        }
    }
}

// The rewards must already be among the items, because the amount held in total decides, not the
// amount in the reward. The units are only listed here, not granted.
void UserDataManagerBase::checkRewardOpen() {
    for (const auto& reward : LobbyManager::Instance()->rewardQueue) {
        if (!isUnitUnlockItem(reward->code)) continue;

        const int held = getItemAmount(reward->code);
        for (const auto& unit : units) {
            const int code = unit->get(PLAYER_ID);
            // Keeps a unit from being listed twice when the queue holds the same item more than
            // once.
            const bool isListed = std::ranges::find(openContents, code) != openContents.end();
            if (unit->get(PLAYER_OWNED) == 0 && !isListed && isUnlockedBy(*unit, reward->code, held))
                openContents.push_back(code);
        }
    }
}

// ---- Battle contents ----

int UserDataManagerBase::getBattleContentsOpenLevel(int key) const {
    // An unknown key gives level 0 here but counts as closed in getBattleContentsOpen.
    const int content = contentIndex(key);
    return content < 0 ? 0 : contents[content].level;
}

void UserDataManagerBase::setBattleContentOpenLevel(int key, int level) {
    const int content = contentIndex(key);
    if (content >= 0) contents[content].level = level;
}

bool UserDataManagerBase::getBattleContentsOpen(int key) const {
    const int content = contentIndex(key);
    return content >= 0 && contents[content].open;
}

void UserDataManagerBase::setBattleContentsOpen(int key, bool open) {
    const int content = contentIndex(key);
    if (content >= 0) contents[content].open = open;
}

// Not a plain query: hasEntries may restart a timer and refill the entries. A content that is open
// but has no case below can't be entered.
bool UserDataManagerBase::canBattleContents(int key) {
    if (!getBattleContentsOpen(key)) return false;

    const auto canAnyHero = [this](bool (PlayerInfo::*use)()) {
        // The ownership test comes first, so the check runs only on owned heroes.
        return std::ranges::any_of(
            heroes, [use](const auto& hero) { return hero->get(PLAYER_OWNED) != 0 && (*hero.*use)(); });
    };
    switch (key) {
        case CONTENT_HERO_BATTLE:
            // Until the tutorial is finished hasEntries isn't reached, so neither timer nor
            // entries change.
            return getTutorialFinish(TUTORIAL_HERO_BATTLE) &&
                   hasEntries(TIMER_HERO_BATTLE, ACCOUNT_HERO_BATTLE_LEFT, get(ACCOUNT_HERO_BATTLE_MAX));
        case CONTENT_BOSS_DUNGEON:
            return hasEntries(TIMER_BOSS_DUNGEON, ACCOUNT_BOSS_DUNGEON_LEFT, get(ACCOUNT_BOSS_DUNGEON_MAX));
        case CONTENT_WORLD_BOSS:
            return hasEntries(TIMER_WORLD_BOSS, ACCOUNT_WORLD_BOSS_LEFT, get(ACCOUNT_WORLD_BOSS_MAX));
        case CONTENT_WARIGARI:
            return hasEntries(TIMER_WARIGARI, ACCOUNT_WARIGARI_LEFT, get(ACCOUNT_WARIGARI_MAX));
        case CONTENT_CAMP_BATTLE:
            return hasEntries(TIMER_CAMP_BATTLE, ACCOUNT_CAMP_TICKETS, campTickets) &&
                   canAnyHero(&PlayerInfo::checkUseCampBattle);
        // Not by the count of uses alone: it may be that of a period that is over.
        case CONTENT_INFINITY: return canAnyHero(&PlayerInfo::checkUseInfinityBattle);
        default: return false;
    }
}

// A timer at 0 or below means the period is over: it starts again and the entries go back to
// perDay, whatever was left. For ACCOUNT_HERO_BATTLE_MAX and the like, setVIP must have filled the
// limit before.
bool UserDataManagerBase::hasEntries(eTimer timer, eAccountStat left, int perDay) {
    if (getRemainTime(timer) <= 0) {
        setRemainTime(timer);
        set(left, perDay);
        if (timer == TIMER_CAMP_BATTLE) campBattle.credited = 0;
    }
    return get(left) > 0;
}

// ---- VIP ----

void UserDataManagerBase::setVIP(bool resetDaily) {
    const KSExcel table("vip_level");
    const int row = table.findRow(VIP_LEVEL, get(ACCOUNT_VIP_LEVEL));
    // A level without a row keeps the limits it had; the invasions are set either way.
    if (row >= 0) {
        for (const auto& [column, slot] : vipValues) set(slot, table.getInt(row, column));
    }
    set(ACCOUNT_INVASIONS_MAX, invasions);
    if (resetDaily) doResetChargeContents();
}

// Rises by one level at most and keeps the rest: with 300 needed, 350 leaves 50. The need is that
// of the old level, so it is read before the level changes. A VIP level without a row gains
// nothing.
void UserDataManagerBase::addVIPExp(int amount) {
    const KSExcel table("vip_level");
    const int row = table.findRow(VIP_LEVEL, get(ACCOUNT_VIP_LEVEL));
    if (row < 0) return;

    add(ACCOUNT_VIP_EXP, amount);
    const int expNeeded = table.getInt(row, VIP_EXP);
    if (get(ACCOUNT_VIP_EXP) < expNeeded) return;

    add(ACCOUNT_VIP_EXP, -expNeeded);
    add(ACCOUNT_VIP_LEVEL, 1);
    // Brings in the new level's limits without the daily reset.
    setVIP(false);
}
