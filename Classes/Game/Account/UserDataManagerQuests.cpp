/*
 * Builds the daily, main and guide quests from their tables and decides when a main quest is
 * fulfilled. Daily quests store their progress, with one bit each for a taken reward. Main quests
 * are chains of steps whose progress isn't stored with them but looked up in the histories, units
 * and account numbers when asked. The guide quest is a single one at a time, and its index moves
 * on only when the reward is confirmed. Achievements and scores go to the phone's game service
 * under names that initPlatformAchievesName() must have set before an achievement is sent.
 */
#include <algorithm>
#include <limits>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

enum DailyQuestColumn { DAILY_TARGET = 1, DAILY_TITLE = 2, DAILY_GOAL = 3 };
enum DailyQuestText { DAILY_REWARDS = 1, DAILY_AMOUNTS = 2 };
enum MainQuestColumn {
    // Must run without gaps within a type, because a step is found by adding its number to the
    // code of the type's first row.
    MAIN_CODE = 1,
    MAIN_LEVEL = 2,
    MAIN_TITLE = 3,
    MAIN_GOAL = 4,
    MAIN_TYPE = 5,
    MAIN_TARGET = 8,
    MAIN_JEWELS = 9,
};
enum GuideQuestColumn { GUIDE_ID = 1, GUIDE_NAME = 2, GUIDE_DESC = 3, GUIDE_REWARD = 5, GUIDE_AMOUNT = 6 };

constexpr int mostDailyRewards = 5;
// Indices 0 to 31 are quests; 32 means that all are done.
constexpr int guideQuests = 32;
constexpr int slotsPerExpansion = 5;

// The player sees slots where the quest counts expansions.
int shownAmount(int type, int amount) {
    // Three expansions are shown as 15 slots. This is for texts only; the checks compare the plain
    // counts.
    return type == ACHIEVE_INVENTORY ? amount * slotsPerExpansion : amount;
}

bool isOwnedArmyUnit(const std::unique_ptr<PlayerInfo>& record) {
    return record->get(PLAYER_KIND) == KIND_UNIT && record->get(PLAYER_OWNED) != 0;
}

int countLevelUps(const std::vector<std::unique_ptr<PlayerInfo>>& units) {
    int levelUps = 0;
    for (const auto& unit : units) {
        // Level 1 is where a unit starts and counts nothing: owned units of levels 5, 3 and 1 give
        // 4 + 2 + 0 = 6.
        if (isOwnedArmyUnit(unit)) levelUps += unit->get(PLAYER_LEVEL) - 1;
    }
    return levelUps;
}

}  // namespace

// ---- Daily quests ----

void UserDataManagerBase::initDailyQuest() {
    const KSGraphics& texts = *KSGraphics::Instance();
    const KSExcel table("daily_quest");
    dailyQuests.clear();
    for (int row = 0; row < table.rowCount(); row++) {
        QuestInfo& quest = dailyQuests.emplace_back();
        quest.number = row + 1;
        quest.target = table.getInt(row, DAILY_TARGET);
        quest.title = texts.getStrData(table.getInt(row, DAILY_TITLE));
        quest.goalText = texts.getStrData(table.getInt(row, DAILY_GOAL));
        quest.rewards = rewardsInRow(table, row, DAILY_REWARDS, DAILY_AMOUNTS, mostDailyRewards);
    }
}

void UserDataManagerBase::startDailyQuests(_FILETIME now) {
    // With today's stamp getRemainTime() no longer gives -1 for this timer, so startNewDay()
    // doesn't start the quests again until the next day.
    timers[TIMER_DAILY_QUEST] = now;
    dailyRewardsTaken = 0;
    badges.dailyQuest = false;
    for (QuestInfo& quest : dailyQuests) quest.progress = 0;
}

bool UserDataManagerBase::isDailyRewardTaken(size_t quest) const {
    // Bit n belongs to quest n: a mask of 5, binary 101, means that quests 0 and 2 are taken. The
    // range is checked first because shifting by the full width or more is undefined; a quest
    // beyond it counts as not taken.
    return quest < std::numeric_limits<decltype(dailyRewardsTaken)>::digits && dailyRewardsTaken >> quest & 1;
}

void UserDataManagerBase::takeDailyReward(size_t quest) {
    if (quest < std::numeric_limits<decltype(dailyRewardsTaken)>::digits) dailyRewardsTaken |= 1u << quest;
}

// The last quest of the day is to take the rewards of all others.
void UserDataManagerBase::countTakenRewards() {
    if (dailyQuests.empty()) return;

    int taken = 0;
    // Written as i + 1 < size to leave out the last quest, whose own progress is being counted
    // here.
    for (size_t i = 0; i + 1 < dailyQuests.size(); ++i) {
        if (dailyQuests[i].progress >= dailyQuests[i].target && isDailyRewardTaken(i)) ++taken;
    }
    // Set rather than added to, so calling this again does no harm.
    dailyQuests.back().progress = taken;
}

// ---- Main quests ----

void UserDataManagerBase::initMainQuest() {
    const KSExcel table("main_quest");
    mainQuests.clear();
    for (int row = 0; row < table.rowCount(); row++) {
        const int type = table.getInt(row, MAIN_TYPE);
        // Rows of one type must be neighbours, as only the last quest is compared. Types 1, 1, 1,
        // 2 give a quest 1 with two extra steps and a quest 2 with none; a type that returned
        // later would start a second quest.
        if (!mainQuests.empty() && mainQuests.back().number == type) {
            mainQuests.back().extraSteps++;
            continue;
        }
        MainQuestInfo& quest = mainQuests.emplace_back();
        quest.number = type;
        // Called while extraSteps is still 0, so the quest gets the data of its first step.
        setMainQuestData(table, quest);
    }
}

void UserDataManagerBase::setMainQuestData(const KSExcel& table, MainQuestInfo& quest) {
    // A finished chain goes on showing its last step.
    const int step = std::clamp(quest.step, 0, quest.extraSteps);
    // Steps count from 0 but are shown from 1. With two extra steps, step 1 shows the second row
    // as "Step 2"; a finished chain at step 3 shows the third row as "Step 3".
    const int shownStep = quest.isChainFinished() ? quest.step : quest.step + 1;

    const int firstRow = table.findRow(MAIN_TYPE, quest.number);
    const int row = firstRow < 0 ? -1 : table.findRow(MAIN_CODE, table.getInt(firstRow, MAIN_CODE) + step);
    if (row < 0) {
        // A code of -1 keeps checkClearMainQuest() from ever accepting the quest. Its texts and
        // target stay as they were.
        quest.code = -1;
        return;
    }

    const KSGraphics& texts = *KSGraphics::Instance();
    quest.levelGate = table.getInt(row, MAIN_LEVEL);
    quest.target = table.getInt(row, MAIN_TARGET);
    quest.rewards = {{ITEM_JEWEL, table.getInt(row, MAIN_JEWELS)}};
    quest.title = texts.getStrData(table.getInt(row, MAIN_TITLE)) + " Step " + std::to_string(shownStep);
    quest.goalText =
        formatText(texts.getStrData(table.getInt(row, MAIN_GOAL)), {shownAmount(quest.number, quest.target)});

    // These two are shown but can't be fulfilled.
    const bool disabled = quest.number == ACHIEVE_WARIGARI || quest.number == ACHIEVE_GUILD_SKILLS;
    quest.code = disabled ? -1 : table.getInt(row, MAIN_CODE);
}

// No value means a type that isn't measured, which differs from a progress of 0: such a quest
// can't be cleared and gets no progress text.
std::optional<int> UserDataManagerBase::getMainQuestProgress(int type) const {
    switch (type) {
        case ACHIEVE_STAGE_NORMAL: return histories[HISTORY_NORMAL_CLEARED];
        case ACHIEVE_STAGE_ELITE: return histories[HISTORY_ELITE_CLEARED];
        case ACHIEVE_ACCOUNT_LEVEL: return get(ACCOUNT_LEVEL);
        case ACHIEVE_UNIT_LEVELS: return countLevelUps(units);
        case ACHIEVE_BOSS_DUNGEON: return histories[HISTORY_BOSS_DUNGEONS];
        case ACHIEVE_UNIT_EVOLUTIONS: return histories[HISTORY_UNIT_EVOLUTIONS];
        case ACHIEVE_UNITS: return static_cast<int>(std::ranges::count_if(units, isOwnedArmyUnit));
        case ACHIEVE_UNIT_ENCHANTS: return histories[HISTORY_UNIT_ENCHANTS];
        case ACHIEVE_GEAR_ENCHANTS: return histories[HISTORY_GEAR_ENCHANTS];
        case ACHIEVE_GEAR_EVOLUTIONS: return histories[HISTORY_GEAR_EVOLUTIONS];
        case ACHIEVE_SHARE_BOSS: return histories[HISTORY_WORLD_BOSSES];
        case ACHIEVE_CAMP_BATTLES: return histories[HISTORY_CAMP_BATTLES];
        case ACHIEVE_WARIGARI: return histories[HISTORY_WARIGARI];
        case ACHIEVE_GUILD_SKILLS: return guildSkillCount;
        case ACHIEVE_GUILD_MISSIONS: return guildMissionCount;
        case ACHIEVE_GUILD_PRESENTS: return guildPresentCount;
        case ACHIEVE_ELITE_ZOMBIES: return histories[HISTORY_ELITE_ZOMBIES];
        case ACHIEVE_HERO_BATTLES: return histories[HISTORY_HERO_BATTLES];
        case ACHIEVE_INVENTORY: return get(ACCOUNT_GEAR_EXPANSIONS);
        default: return std::nullopt;
    }
}

bool UserDataManagerBase::checkClearMainQuest(const MainQuestInfo& quest) const {
    if (get(ACCOUNT_LEVEL) < quest.levelGate || quest.code == -1 || quest.isChainFinished()) return false;
    const std::optional<int> progress = getMainQuestProgress(quest.number);
    return progress && *progress >= quest.target;
}

// The result tells whether the quest can be cleared now, announced or not. The message appears
// once, because announceMainQuest() sets a flag that is checked here.
bool UserDataManagerBase::checkClearMainQuest(eAchieveType type, bool announce) {
    const auto quest = std::ranges::find(mainQuests, type, &MainQuestInfo::number);
    if (quest == mainQuests.end() || !checkClearMainQuest(*quest)) return false;

    if (announce && !quest->announced) {
        announceMainQuest(*quest);
        saveForNet();
    }
    return true;
}

void UserDataManagerBase::announceMainQuest(MainQuestInfo& quest) {
    quest.announced = true;
    LobbyManager::Instance()->setQuestMessage(quest.title, MESSAGE_MAIN_QUEST);
}

std::string UserDataManagerBase::getAddDescMainQuest(const MainQuestInfo& quest) const {
    const std::optional<int> progress = getMainQuestProgress(quest.number);
    if (!progress) return {};
    const auto text = [&](int amount) {
        return KSUtil::addComma(std::to_string(shownAmount(quest.number, amount)));
    };
    // Two of five expansions read "(10/25)", since both sides go through shownAmount().
    return "(" + text(*progress) + "/" + text(quest.target) + ")";
}

// ---- The phone's game service ----

void UserDataManagerBase::initPlatformAchievesName() {
    // The position in the list is the achievement type, so names must keep the order of the types.
    // An extra name doesn't compile, but a lacking one would leave a null pointer.
    constexpr std::array<const char*, ACHIEVE_TYPES> names = {
        "",
        "CLEAR_STAGE_NORMAL",
        "CLEAR_STAGE_ELITE",
        "ACCOUNT_LEVELUP",
        "COUNT_UNIT_LEVELUP",
        "CLEAR_BOSSDUNGEON",
        "COUNT_UNIT_EVOLUTION",
        "QUANTITY_UNIT_COLLECT",
        "COUNT_UNIT_ENCHANT",
        "COUNT_GEAR_ENCHANT",
        "COUNT_GEAR_EVOLUTION",
        "COUNT_SHAREBOSS",
        "CLEAR_CAMPBATTLE",
        "CLEAR_WARIGARI",
        "COUNT_GUILD_SKILL",
        "COUNT_GUILD_MISSION",
        "COUNT_GUILD_PRESENT",
        "QUANTITY_ELITE_ZOMBIE",
        "CLEAR_MUHANWAR",
        "COUNT_INVENEXPAND",
    };
    for (size_t type = 0; type < names.size(); ++type) platformAchieves[type].name = names[type];
}

void UserDataManagerBase::requestAchievements(int type, int value) {
    const PlatformAchieve& achieve = platformAchieves.at(type);
    // The service is sent an increment, not a total: a value of 12 with 9 steps known sends 3. An
    // equal or lower value sends nothing.
    const int steps = value - achieve.steps;
    if (steps > 0) PGLogin::Instance()->incrementAchievement(achieve.name, steps);
}

void UserDataManagerBase::submitLeaderBoardScore(int which) {
    if (which == 0) PGLogin::Instance()->submitScore("ZOMBIE_KILL_NORMAL", histories[HISTORY_NORMAL_ZOMBIES]);
    if (which == 1) PGLogin::Instance()->submitScore("ZOMBIE_KILL_ELITE", histories[HISTORY_ELITE_ZOMBIES]);
}

// ---- The guide quest ----

void UserDataManagerBase::setGuideQuest() {
    if (isMaxGuideQuest()) return;

    const std::string& language = KSGraphics::Instance()->language();
    const KSExcel table("guide_quest");
    const int row = table.findRow(GUIDE_ID, guideQuestIndex);
    // Emptied before the row is checked, so an index that the table lacks leaves a blank quest and
    // not the previous one.
    guideQuest = {};
    if (row < 0) return;

    guideQuest.reward = {table.getInt(row, GUIDE_REWARD), table.getInt(row, GUIDE_AMOUNT)};
    guideQuest.name = KSExcel("string_guide_quest_name_" + language).getString(table.getInt(row, GUIDE_NAME));
    guideQuest.description =
        KSExcel("string_guide_quest_desc_" + language).getString(table.getInt(row, GUIDE_DESC));
}

bool UserDataManagerBase::isMaxGuideQuest() const { return guideQuestIndex >= guideQuests; }

void UserDataManagerBase::doGuideQuestComplete(int id) {
    // Only the current quest can be completed, and not again while its reward is pending.
    if (isMaxGuideQuest() || id != guideQuestIndex || guideQuestPending) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuideQuestCompleteRequest(id);
    // The index stays as it is here; it moves on in doNetGuideQuestRewardOk().
    network->setPostAction([this] { doNetGuideQuestCompleteOk(); });
}

void UserDataManagerBase::doNetGuideQuestRewardOk() {
    guideQuestIndex++;
    guideQuestPending = false;
    // Comes after the increment, since it loads the quest at the new index. After the last quest
    // it returns at once and the old texts remain.
    setGuideQuest();
}
