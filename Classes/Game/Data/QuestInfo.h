#pragma once

#include <string>
#include <vector>

#include "Classes/Game/Data/Reward.h"

// A daily quest.
struct QuestInfo {
    int number = 0;  // from 1; a main quest's: its goal
    int target = 0;
    int progress = 0;
    std::string title;
    std::string goalText;
    std::vector<Reward> rewards;  // at most 5
};

// What a main quest asks for. Each goal has a chain of steps.
enum eAchieveType {
    ACHIEVE_STAGE_NORMAL = 1,
    ACHIEVE_STAGE_ELITE = 2,
    ACHIEVE_ACCOUNT_LEVEL = 3,
    ACHIEVE_UNIT_LEVELS = 4,
    ACHIEVE_BOSS_DUNGEON = 5,
    ACHIEVE_UNIT_EVOLUTIONS = 6,
    ACHIEVE_UNITS = 7,
    ACHIEVE_UNIT_ENCHANTS = 8,
    ACHIEVE_GEAR_ENCHANTS = 9,
    ACHIEVE_GEAR_EVOLUTIONS = 10,
    ACHIEVE_SHARE_BOSS = 11,
    ACHIEVE_CAMP_BATTLES = 12,
    ACHIEVE_WARIGARI = 13,
    ACHIEVE_GUILD_SKILLS = 14,
    ACHIEVE_GUILD_MISSIONS = 15,
    ACHIEVE_GUILD_PRESENTS = 16,
    ACHIEVE_ELITE_ZOMBIES = 17,
    ACHIEVE_HERO_BATTLES = 18,
    ACHIEVE_INVENTORY = 19,
    ACHIEVE_TYPES = 20,  // 0 is none
};

// One goal's chain, at its current step.
struct MainQuestInfo : QuestInfo {
    bool isChainFinished() const { return step >= 1 && step > extraSteps; }

    int code = -1;  // of the step; -1 when there is none to fulfil
    int step = 0;   // steps done
    int levelGate = 0;
    int extraSteps = 0;  // the chain has one more
    bool announced = false;
};
