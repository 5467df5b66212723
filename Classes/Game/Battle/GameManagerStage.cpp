/*
 * Turns rows of a chapter's design tables into the stage that is about to be played.
 * loadChapterData fills the shared table members and the account's chapter record, and the other
 * loaders read those tables until freeChapterData releases them. loadStageData copies one row into
 * the stage, and a full load goes on to the storage and the rewards. The account's elite switch
 * picks both the tables and the record, so it must not change between loading a chapter and using
 * it.
 */
#include <algorithm>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

namespace {

enum StageColumn {
    STAGE_MODE = 2,
    STAGE_MODE_PARAMETER = 4,
    STAGE_OPENING_DIALOGUE = 5,
    STAGE_BOSS_DIALOGUE = 6,
    STAGE_TIME = 7,  // ms
    STAGE_STAMINA = 8,
    STAGE_DAILY_PLAYS = 9,
    STAGE_MAP = 10,
    STAGE_MISSIONS = 11,  // kind and goal of each
    // Six columns, 11 to 16, lie before this one, which leaves room for three pairs of mission
    // kind and goal.
    STAGE_FIELD = 17,
    STAGE_DESCRIPTION = 88,
};

enum RewardColumn {
    REWARD_GOLD = 2,
    REWARD_OTHER_GOLD = 3,  // counts instead when it is there
    REWARD_GROUPS = 4,
    // Nine groups of five take up columns 4 to 48, so the experience pair follows directly at 49.
    // A new group would push into it.
    REWARD_RANDOM_GEAR = 35,
    REWARD_EXP = 49,  // most and least
};

// Five columns each: kind, item, most, least, mark.
constexpr int rewardGroups = 9;
constexpr int firstClearGroup = 8;
constexpr int unusedRewardKind = 22;
constexpr int firstClearItem = REWARD_GROUPS + 5 * firstClearGroup + 1;

ChapterInfo& chapterInfo(int chapter) {
    return (account().eliteMode ? account().eliteChapters : account().normalChapters)[chapter];
}

// For a target stage the marker is the raw parameter, not the mode. A guard stage counts as an
// escort when its second or third mission has a goal from 1500 to 1599.
int markerOf(const KSExcel& stages, int row) {
    const int mode = stages.getInt(row, STAGE_MODE);
    if (mode == STAGE_MODE_TARGET) return stages.getInt(row, STAGE_MODE_PARAMETER);
    if (mode != STAGE_MODE_GUARD) return mode;

    for (const int mission : {1, 2}) {
        // Mission 1 gives column 11 + 2 + 1 = 14 and mission 2 gives column 16, the goals of the
        // second and third pair.
        const int goal = stages.getInt(row, STAGE_MISSIONS + 2 * mission + 1);
        if (goal >= 1500 && goal <= 1599) return SubChapterInfo::escortMarker;
    }
    return mode;
}

// The most itself is never drawn, except when there is no least.
int drawAmount(int most, int least) {
    if (least == 0) return most;
    // With most 8 and least 5 this adds 0, 1 or 2, so the amount is 5, 6 or 7.
    return least + randomBelow(most - least);
}

std::string guardedUnitName(int row) {
    constexpr int unitColumn = 6;
    return DesignTables::getName(KSExcel("guard_mission").getInt(row, unitColumn));
}

}  // namespace

void GameManager::loadChapterData(int chapter) {
    const std::string name = "chapter" + std::to_string(chapter) + (account().eliteMode ? "_elite" : "");
    const std::string& language = graphics->language();
    chapterTable.load(name, false);
    rewardTable.load(name + "_reward", false);
    randomGearTable.load("gear_random_table", false);
    missionTexts.load("string_sub_mission_" + language, false);
    stageTexts.load("string_stage_desc_" + language, false);

    ChapterInfo& info = chapterInfo(chapter);
    // The record has a fixed number of places, so rows beyond maxStages are ignored rather than
    // written past its end.
    const int stages = std::min(chapterTable.rowCount(), ChapterInfo::maxStages);
    info.set(CHAPTER_STAGES, stages);
    info.set(CHAPTER_MAX_STARS, stages * 3);
    for (int row = 0; row < stages; ++row) {
        info.getSubChapter(row)->markerKind = markerOf(chapterTable, row);
        // Stage and reward tables share their row numbers: row 3 of one belongs to row 3 of the
        // other.
        info.getSubChapter(row)->previewItem = rewardTable.getInt(row, firstClearItem);
    }
}

// After this, loadStageData and getRandomGearPreview have nothing to read until loadChapterData
// runs again.
void GameManager::freeChapterData() {
    for (KSExcel* table : {&chapterTable, &rewardTable, &randomGearTable, &missionTexts, &stageTexts})
        table->release();
}

void GameManager::loadStageData(int chapter, int row, bool full) {
    const auto cell = [&](int column) { return chapterTable.getInt(row, column); };

    stage.type = BATTLE_STAGE;
    // Type and mode are set ahead of the reset and the rest after it. A value moved above the
    // reset must be one that the reset leaves alone.
    stage.mode = cell(STAGE_MODE);
    stage.reset();
    // The table counts from 1 and the mode tables from 0. An empty cell becomes -1, which
    // setModeData rejects as a row. The guard mission's text below needs this value too.
    stage.modeParameter = cell(STAGE_MODE_PARAMETER) - 1;
    stage.openingDialogue = cell(STAGE_OPENING_DIALOGUE);
    stage.bossDialogue = cell(STAGE_BOSS_DIALOGUE);
    stage.title = chapterInfo(chapter).name + " " + std::to_string(row + 1);
    stage.description = stageTexts.getString(cell(STAGE_DESCRIPTION));
    stage.map = static_cast<int8_t>(cell(STAGE_MAP));
    stage.timeLeft = stage.timeLimit = cell(STAGE_TIME) / 1000.0f;
    stage.staminaCost = cell(STAGE_STAMINA);
    stage.dailyPlays = cell(STAGE_DAILY_PLAYS);
    stage.set(STAGE_INFO_ROW, row);
    stage.set(STAGE_INFO_FREE_SPECIAL, 1);
    stage.set(STAGE_INFO_SPECIALS, 1);
    stage.loadField(chapterTable, row, STAGE_FIELD);

    int column = STAGE_MISSIONS;
    for (StageInfo::SubMission& mission : stage.subMissions) {
        mission.kind = cell(column++);
        mission.goal = cell(column++);
        loadMissionStrData(mission);
    }
    // A light load stops here, with the stage described but the HUD's storage and the lobby's
    // reward list untouched.
    if (!full) return;

    setStorage();
    loadRewardData(chapter, row);
}

void GameManager::loadMissionStrData(StageInfo::SubMission& mission) {
    const std::string& format = missionTexts.getString(mission.kind);
    switch (mission.kind) {
        case MISSION_TIME:
        case MISSION_TIME2:
        // Goals are in milliseconds, and whole division drops the rest: 90500 shows as 90.
        case MISSION_TIME3: mission.text = formatText(format, {mission.goal / 1000}); break;
        case MISSION_KILLS:
        case MISSION_COMBO: mission.text = formatText(format, {mission.goal}); break;
        case MISSION_LEADER: mission.text = formatText(format, {getName(mission.goal)}); break;
        case MISSION_GUARD:
            // The unit's name comes from the guard table's row, which means something only in
            // guard mode. In other modes the text stays as it is in the table.
            if (stage.mode == STAGE_MODE_GUARD) {
                mission.text = formatText(format, {guardedUnitName(stage.modeParameter)});
                break;
            }
            [[fallthrough]];
        default: mission.text = format;
    }
}

void GameManager::loadRewardData(int chapter, int row) {
    const auto cell = [&](int column) { return rewardTable.getInt(row, column); };
    const SubChapterInfo* const info = chapterInfo(chapter).getSubChapter(row);
    const bool isCleared = info && info->get(STAGE_STATE) == STAGE_CLEARED;

    LobbyManager* const lobby = LobbyManager::Instance();
    // The groups are added one by one, so without this a second load would pile its rewards on the
    // first.
    lobby->resetReward();
    for (int group = 0; group < rewardGroups; ++group) {
        const int column = REWARD_GROUPS + 5 * group;
        const int code = cell(column + 1);
        // Group 2, for example, starts at column 14 with its item in 15 and its mark in 18. An
        // empty item or a mark of zero or less drops the group.
        if (cell(column) == unusedRewardKind || code == 0 || cell(column + 4) <= 0) continue;
        // In normal mode the last group is given until the stage is cleared; in elite mode it
        // stays on offer afterwards.
        if (group == firstClearGroup && isCleared && !account().eliteMode) continue;
        lobby->addReward(code, drawAmount(cell(column + 2), cell(column + 3)), 0);
    }

    stage.rewards[0].code = ITEM_GOLD;
    stage.rewards[0].amount = cell(REWARD_OTHER_GOLD) ? cell(REWARD_OTHER_GOLD) : cell(REWARD_GOLD);
    stage.rewards[1].code = ITEM_ACCOUNT_EXP;
    stage.rewards[1].amount = drawAmount(cell(REWARD_EXP), cell(REWARD_EXP + 1));
}

int GameManager::getRandomGearPreview(int row) const {
    constexpr int lastItemCode = 900000;  // those above name a row of random gear
    constexpr int shownColumn = 2;
    // Column 35 is the item of group 6: 4 + 5 * 6 + 1. An ordinary item there gives 0, meaning no
    // random gear to show.
    const int code = rewardTable.getInt(row, REWARD_RANDOM_GEAR);
    return code > lastItemCode ? randomGearTable.getInt(randomGearTable.findRow(0, code), shownColumn) : 0;
}

void GameManager::setStorage() {
    const auto production = [](int building) {
        const PlayerInfo* const record = account().findBase(building);
        // A building the account doesn't have counts as producing nothing.
        return record ? record->get(PLAYER_PRODUCTION) : 0;
    };
    constexpr int income = 3;

    stage.set(STAGE_INFO_INCOME, income);
    stage.set(STAGE_INFO_STORAGE, production(BUILDING_STORAGE));
    InGameUI::Instance()->setStorage(static_cast<float>(stage.get(STAGE_INFO_STORAGE)));
    setDelay(0, production(BUILDING_INCOME) / 1000.0f, true);
}
