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

    bool isEmpty() const { return get(SKILL_ID) == -1; }
    bool canUse() const { return get(SKILL_UNLOCKED) != 0; }
    bool isOpen() const { return !isEmpty() && canUse(); }
    bool isMaxLevel() const;
    int getLevelupCost() const { return levelUp.goldCost(); }
    bool canLevelup() const { return levelUp.canUpgrade(); }
    bool checkCanUpgrade();  // sets the badge as well
    void doLevelup(bool consume);

    // ---- Texts for a screen ----
    std::string getDesc() const;
    // Damage, duration and cooldown of an active skill, a line each.
    struct Info {
        std::string labels;
        std::string values;
    };
    Info getInfo() const;
    std::string getBuffLines() const;  // damage and buffs, each behind a line end

    using Stat::set;

    std::array<BuffInfo, 4> buffs;
    UpgradeItems levelUp;
    PlayerInfo* owner = nullptr;
    bool upgradeBadge = false;
    float cooldown = 0;  // seconds left in battle
    float cooldownStart = 0;

private:
    void calActiveStat();
    void calPassiveStat();
    void calObjectStat();
    void calBuffs(int count);
    void calUnlocked();
    void setLevelUpCost(int gold);
    bool dealsDamage() const;
};
