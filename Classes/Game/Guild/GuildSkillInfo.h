/*
 * Describes a guild skill as a Stat, read by the indices of eGuildSkillStat, together with two
 * buffs.
 */
#pragma once

#include <array>
#include <string>

#include "Classes/Game/Data/BuffInfo.h"

enum eGuildSkillStat {
    GUILD_SKILL_ID = 0,
    GUILD_SKILL_EXP = 2,
    GUILD_SKILL_LEVEL = 4,
    GUILD_SKILL_STATS = 16
};

class GuildSkillInfo : public Stat {
public:
    GuildSkillInfo();

    std::array<BuffInfo, 2> buffs;
};
