/*
 * Describes one guild mission: its numbers as stats, the members who contributed, and the
 * account's own units on it.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Game/Data/Stat.h"

class BInPacket;
class PlayerInfo;

enum eGuildMissionStat {
    GUILD_MISSION_NUMBER = 0,
    GUILD_MISSION_LEVEL = 1,  // of the guild
    GUILD_MISSION_GOAL = 2,
    GUILD_MISSION_PROGRESS = 3,
    GUILD_MISSION_SHOWN = 4,
    GUILD_MISSION_REWARD = 5,
    GUILD_MISSION_STATS = 6,
};

// A mission that the guild's members send army units on.
class GuildMissionInfo : public Stat {
public:
    // Subtracted from the table's ids, so 10300001 becomes number 0.
    static constexpr int firstId = 10300001;

    struct Participant {
        uint64_t userId = 0;
        uint32_t contribution = 0;
    };

    GuildMissionInfo();
    void init(BInPacket& packet);

    Participant* findJoinMember(uint64_t userId);
    void addProgress(uint64_t userId, uint32_t amount);
    // Doesn't check for duplicates, and deleteUnit removes one entry only; isInSlot tells whether
    // the unit is there already.
    void addUnit(PlayerInfo* unit) { units.push_back(unit); }
    void deleteUnit(const PlayerInfo* unit);
    bool isInSlot(const PlayerInfo* unit) const;

    std::string name;
    std::vector<Participant> participants;
    std::vector<PlayerInfo*> units;  // of the account
    bool completed = false;
};
