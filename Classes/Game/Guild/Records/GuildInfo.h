#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Game/Data/Stat.h"
#include "Classes/Game/Guild/Records/GuildBossInfo.h"
#include "Classes/Game/Guild/Records/GuildMember.h"
#include "Classes/Game/Guild/Records/GuildMissionInfo.h"

enum eGuildStat { GUILD_LEVEL = 0, GUILD_EXP = 1, GUILD_NEXT_EXP = 2, GUILD_STATS = 9 };

enum eGuildLoadState { GUILD_LOADING = 0, GUILD_LOADED = 2 };

// The guild has nine, without names: the server tells them by their order.
struct GuildSkillInfo {
    int level = 1;
    uint32_t exp = 0;
};

// One line of the guild's chat or of its history.
struct GuildRecord {
    enum Kind { CHAT = 0, HISTORY = 1 };

    uint64_t userId = 0;
    std::string text;
    _FILETIME time;
    Kind kind = CHAT;
};

// The account's guild as the server last told it. Without an id there is none.
class GuildInfo : public Stat {
public:
    static constexpr size_t maxRecords = 510;  // the newest

    GuildInfo();

    void load(BInPacket& packet);
    void release();  // all records; its own fields stay
    void leave();    // the account has no guild any more
    void setExp();

    // ---- Members ----
    GuildMember* findMember(uint64_t userId) const;
    GuildMember* memberLogin(uint64_t userId);
    void memberLogOff(uint64_t userId);
    void changeMemberRole(uint64_t userId, int role);
    void masterChange(uint64_t userId);
    bool isOnline(const GuildMember* member) const;
    void memberAddRegistered(std::unique_ptr<GuildMember> member);
    bool removeMember(uint64_t userId);
    void removeMemberAll();
    void addWaiter(std::unique_ptr<GuildWaiter> waiter);
    void removeWaiter(uint64_t userId);
    void approveWaiter(std::unique_ptr<GuildMember> member);  // the waiter with its user id joins

    // ---- Missions: a file remembers which unit is on which ----
    void initMission();
    GuildMissionInfo* findMission(int number) const;
    void saveMissionSlotData() const;
    void loadMissionSlotData();

    void addRecord(GuildRecord record);
    void readRecord(BInPacket& packet, GuildRecord::Kind kind);

    uint64_t id = 0;
    std::string name;
    int symbol = 0;
    int edge = 0;
    std::string notice;
    int joinType = 0;
    int joinLevelLimit = 0;
    _FILETIME time;
    int loadState = GUILD_LOADING;
    int presenceCount = 0;
    GuildMember* ownMember = nullptr;
    GuildMember* master = nullptr;
    std::unique_ptr<GuildBossInfo> boss;
    GuildBossInfo::Battle bossBattle;  // between a new account and its guild: the fight that goes on
    std::vector<std::unique_ptr<GuildMissionInfo>> missions;
    std::vector<std::unique_ptr<GuildMember>> members;
    std::vector<std::unique_ptr<GuildWaiter>> waiters;
    std::vector<GuildSkillInfo> skills;
    std::vector<GuildRecord> records;  // the oldest first

private:
    // ---- The blocks of the server's message, in its order ----
    void readGuild(BInPacket& packet);
    void readMembers(BInPacket& packet);
    void readWaiters(BInPacket& packet);
    void readMissions(BInPacket& packet);
    void readMissionUnits(BInPacket& packet);
    void readSkills(BInPacket& packet);
    void readRecords(BInPacket& packet);

    GuildMember* setOnline(uint64_t userId, bool online);  // from this moment on
    void findOwnMember();
    void callUnitsBack();  // from all missions
};
