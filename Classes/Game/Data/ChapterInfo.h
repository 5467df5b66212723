#pragma once

#include <array>
#include <string>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Data/Stat.h"
#include "engine/animation/KSTicker.h"

enum eStageStat {
    STAGE_STATE = 0,  // eStageState
    STAGE_STAR = 1,   // three of them
    STAGE_PLAYS = 4,  // today
    STAGE_RESETS = 5,
    STAGE_STATS = 6,
};

enum eStageState { STAGE_LOCKED = 0, STAGE_OPEN = 1, STAGE_CLEARED = 2 };

// One stage of the campaign.
class SubChapterInfo : public Stat {
public:
    static constexpr int stars = 3;
    static constexpr int escortMarker = 99;  // of stages that guard certain people

    SubChapterInfo() { setStat(STAGE_STATS); }
    int starCount() const;

    int markerKind = 0;  // on the chapter's map: its mode, or the id of its target
    int previewItem = 0;
    KSTicker ticker;
};

enum eChapterStat {
    CHAPTER_OPEN = 0,
    CHAPTER_STAGES = 1,
    CHAPTER_STARS = 2,
    CHAPTER_MAX_STARS = 3,
    CHAPTER_REWARD_STARS = 4,  // three of them
    CHAPTER_DECK_EXP = 7,
    CHAPTER_STATS = 8,
};

// One chapter of the campaign, in its normal or its elite set.
class ChapterInfo : public Stat {
public:
    static constexpr int maxStages = 20;
    static constexpr int starRewards = 3;

    ChapterInfo() { setStat(CHAPTER_STATS); }
    void setStarCount();
    SubChapterInfo* getSubChapter(int stage);  // null outside

    std::string name;
    std::string description;
    std::array<std::vector<Reward>, starRewards> rewards;  // each at most 3
    int currentStage = 0;
    bool newChapterShown = true;

private:
    std::array<SubChapterInfo, maxStages> stages;
};
