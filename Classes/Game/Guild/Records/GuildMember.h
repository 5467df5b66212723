#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "Classes/Game/Data/ClientUserInfo.h"
#include "engine/FileTime.h"

class BInPacket;

enum eGuildRole {
    GUILD_MEMBER = 0,
    GUILD_SUB_COMMANDER = 1,
    GUILD_COMMANDER = 2,
    GUILD_SUB_MASTER = 3,
    GUILD_MASTER = 4,
};

class GuildMember {
public:
    // What a guild boss can be supported with.
    enum Support { SUPPORT_GOLD = 0, SUPPORT_JEWEL = 1, SUPPORT_MATERIAL1 = 2, SUPPORT_MATERIAL2 = 3 };
    // A leader, then five units; 0 for an empty slot.
    using BossDeck = std::array<uint64_t, 6>;

    explicit GuildMember(BInPacket& packet) { Decode(packet); }
    void Decode(BInPacket& packet);
    void resetBossBattleInfo();

    std::unique_ptr<ClientUserInfo> user;
    int role = GUILD_MEMBER;
    _FILETIME lastLogin;
    uint32_t contribution = 0;
    bool presenceDone = false;  // today
    bool online = false;
    int bossBattlesToday = 0;
    uint64_t bossDamage = 0;
    int supportPoints = 0;
    std::array<int, 4> supportCounts{};
    std::array<BossDeck, 2> bossDecks{};
    int supportsToday = 0;
    _FILETIME supportDayTime;
    bool fighting = false;
};

// An account that wants to join.
struct GuildWaiter {
    explicit GuildWaiter(BInPacket& packet);

    std::unique_ptr<ClientUserInfo> user;
    _FILETIME time;
};
