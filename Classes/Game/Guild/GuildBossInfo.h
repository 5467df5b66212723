#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Modes/NormalBattleInfo.h"
#include "engine/FileTime.h"

class BInPacket;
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

    explicit GuildBossInfo(BInPacket& packet);
    void Decode(BInPacket& packet);
    void loadGuildBossInfo();
    void initSlot();
    void reOderJoinMembers();  // by damage

    // ---- In battle: the server hears of the damage once a second ----
    void addDamage(int damage) { pendingDamage += damage; }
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

    int coinsAtStart = 0;
    bool battleRunning = false;
    int pendingDamage = 0;
    float reportTimer = 0;
};
