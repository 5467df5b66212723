#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Data/Reward.h"
#include "engine/files/KSExcel.h"

enum eCampMissionState { CAMP_MISSION_IDLE = 0, CAMP_MISSION_RUNNING = 1, CAMP_MISSION_DONE = 2 };

// What the missions are read from, loaded when it is made. Share one among all that
// are set up together.
struct CampMissionTables {
    CampMissionTables();

    KSExcel missions;
    KSExcel names;
    KSExcel descriptions;
};

// A mission that takes idle heroes and units away for a while. Each of the account's
// ten places runs through a chain of them.
class CampMissionInfo {
public:
    static constexpr int maxSlots = 5;

    struct Slot {
        int type = 0;  // KIND_HERO or KIND_UNIT
        int requiredId = 0;
        bool fillable = false;
        PlayerInfo* member = nullptr;
    };

    // Goes on along the chain: to advance is to take all the steps that the account has
    // done, otherwise it is one.
    void init(const CampMissionTables& tables, bool advance);
    void init(bool advance) { init(CampMissionTables(), advance); }
    int64_t getRemaineTime() const;  // seconds, negative once it has ended
    void checkSlot();
    bool checkCanStart();

    int number = 0;  // its place, from 1
    int id = 0;      // 0: the chain has ended
    std::string name;
    std::string description;
    int stepCount = 0;
    int progress = 0;
    int requiredLevel = 0;  // of the account
    int chainLength = 0;
    int minutes = 0;
    int power = 0;
    int slotCount = 0;
    std::array<Slot, maxSlots> slots;
    std::vector<Reward> rewards;  // at most 5
    eCampMissionState state = CAMP_MISSION_IDLE;
    _FILETIME endTime;
    bool canStart = false;
    KSTicker ticker;
};
