#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"
#include "engine/FileTime.h"

class BInPacket;
class GuildInfo;
class GuildMember;

enum eGuildBossState { GUILD_BOSS_SUPPORT = 0, GUILD_BOSS_OVER = 1, GUILD_BOSS_BATTLE = 2 };

// The guild's boss: first the members gather support, then they fight it.
class GuildBossInfo {
public:
    // What a support through this offer earns.
    struct Offer {
        int code = 0;
        uint32_t amount = 0;
        uint32_t points = 0;
    };
    // The player's own fight. It goes on when the server sends the guild anew.
    struct Battle {
        bool running = false;
        int level = 0;              // of the boss, who may have a successor by now
        int coinsGained = 0;        // by its start
        int64_t pendingDamage = 0;  // not reported yet
        float reportTimer = 0;      // seconds
    };

    GuildBossInfo(BInPacket& packet, const GuildInfo& guild);
    void Decode(BInPacket& packet);
    void loadGuildBossInfo();
    void initSlot();
    void addJoinMember(GuildMember* member);  // unless it is there
    void reOderJoinMembers();                 // by damage

    // ---- In battle: the server hears of the damage once a second ----
    void addDamage(int damage) { battle.pendingDamage += damage; }
    void procDamage();
    void resetDamage();

    int level = 0;
    int state = GUILD_BOSS_SUPPORT;
    uint64_t value = 0;  // support gathered; in battle the HP left
    _FILETIME time;
    int unitCode = 0;
    uint64_t maxHp = 0;
    int supportGoal = 0;
    std::array<Reward, 4> rewards;
    std::string name;
    std::vector<GuildMember*> joinMembers;  // who has done damage
    Offer jewelOffer;
    Offer otherOffer;
    std::array<NormalBattleInfo, 2> decks;
    Battle battle;
};
