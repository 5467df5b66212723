#pragma once

#include <array>
#include <string>

#include "Classes/Game/Data/BuffInfo.h"
#include "Classes/Game/Data/UpgradeItems.h"

class BInPacket;
class PlayerInfo;

enum eSkillStat {
    SKILL_ID = 0,
    SKILL_ICON = 1,
    SKILL_CLASS = 2,  // KIND_ACTIVE_SKILL, KIND_PASSIVE_SKILL or KIND_OBJECT_SKILL
    SKILL_LEVEL = 3,
    SKILL_UNLOCKED = 4,
    SKILL_UNLOCK_VALUE = 5,      // the owner's level, for army units its evolution step
    SKILL_MIN_DAMAGE_RATIO = 8,  // ratios per 10000
    SKILL_DAMAGE_RATIO = 9,
    SKILL_DAMAGE_SPREAD = 10,
    SKILL_COOLDOWN = 11,  // ms
    SKILL_DURATION = 12,  // ms
    SKILL_STATS = 16,
};

// One skill of a hero, a unit or anything else that fights. An empty one has the id -1.
class SkillInfo : public Stat {
public:
    SkillInfo();

    // Puts another skill here, at level 1 and computed; an id below 1 empties it.
    void set(int id, int skillClass, PlayerInfo* newOwner, int level = 1);
    void paste(const SkillInfo& other);
    void setInfoForNet(BInPacket& packet);

    void calBaseStat();
    void setUpgradeItemInfo();

    bool isEmpty() const { return get(SKILL_ID) == -1; }
    bool canUse() const { return get(SKILL_UNLOCKED) != 0; }
    bool isMaxLevel() const;
    int getLevelupCost() const { return levelUp.goldCost(); }
    bool canLevelup() { return levelUp.canUpgrade(); }
    bool checkCanUpgrade();
    void doLevelup(bool consume);
    std::string getDesc() const;

    using Stat::set;

    std::array<BuffInfo, 4> buffs;
    std::string infoLabels;  // damage, duration and cooldown, one a line
    std::string infoValues;
    std::string buffLines;
    UpgradeItems levelUp;
    PlayerInfo* owner = nullptr;
    bool upgradeBadge = false;
    float cooldown = 0;  // seconds left in battle
    float cooldownStart = 0;
};
