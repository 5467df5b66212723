#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

#include "Classes/Game/Data/BuffInfo.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/ItemInfo.h"
#include "Classes/Game/Data/SkillInfo.h"
#include "Classes/Game/Data/UpgradeItems.h"
#include "engine/FileTime.h"
#include "engine/animation/KSTicker.h"

// Ratios are per 10000. Many values have their base in a slot of its own: what the
// tables give, before skills, gear and battle buffs change it.
enum ePlayerStat {
    PLAYER_ID = 0,
    PLAYER_KIND = 1,  // eDataKind
    PLAYER_SUBTYPE = 2,
    PLAYER_CLASS = 3,
    PLAYER_OWNED = 4,
    PLAYER_COSTUME = 5,
    PLAYER_FACE = 6,
    PLAYER_GRADE = 7,
    PLAYER_LEVEL = 8,
    PLAYER_ENCHANT = 9,
    PLAYER_EVOLUTION = 10,
    PLAYER_EXP = 11,
    PLAYER_HP = 12,
    PLAYER_MAXHP = 13,
    PLAYER_MAXHP_BASE = 14,
    PLAYER_DEF = 15,
    PLAYER_DEF_BASE = 16,
    PLAYER_MOVE_SPEED = 17,
    PLAYER_MOVE_SPEED_BASE = 18,
    PLAYER_ATT_SPEED = 19,
    PLAYER_ATT_SPEED_BASE = 20,
    PLAYER_RES_STUN = 21,
    PLAYER_RES_STUN_BASE = 22,
    PLAYER_RES_FREEZE = 23,
    PLAYER_RES_FREEZE_BASE = 24,
    PLAYER_RES_CONFUSE = 25,
    PLAYER_RES_CONFUSE_BASE = 26,
    PLAYER_RES_KNOCKBACK = 27,
    PLAYER_RES_KNOCKBACK_BASE = 28,
    PLAYER_IMMUNITY = 29,
    PLAYER_IMMUNITY_BASE = 30,
    PLAYER_RES_MELEE = 32,
    PLAYER_RES_RANGE = 33,
    PLAYER_RES_MAGIC = 34,
    PLAYER_RES_MELEE_BASE = 36,
    PLAYER_RES_RANGE_BASE = 37,
    PLAYER_RES_MAGIC_BASE = 38,
    PLAYER_ATT_TYPE = 39,  // 0 melee, 1 ranged, 2 magic
    PLAYER_ATT = 40,
    PLAYER_ATT_BASE = 41,
    PLAYER_MIN_ATT = 42,
    PLAYER_MIN_ATT_BASE = 43,
    PLAYER_ATT_SPREAD = 44,
    PLAYER_MIN_ATT_RATIO = 45,
    PLAYER_CRI = 46,
    PLAYER_CRI_BASE = 47,
    PLAYER_CRIPOW = 48,
    PLAYER_CRIPOW_BASE = 49,
    PLAYER_DODGE = 50,
    PLAYER_DODGE_BASE = 51,
    PLAYER_DRIVE_TIME = 52,  // vehicles, ms
    PLAYER_COST = 53,
    PLAYER_SQUAD_SIZE = 54,
    PLAYER_SUMMON_COOLDOWN = 55,  // ms
    PLAYER_PRODUCTION = 57,       // base buildings; gold storages: what they hold
    PLAYER_COOLDOWN = 59,         // ms, four of them: attack, then skills; -1 unused
    PLAYER_SCALE = 64,
    PLAYER_SELF_STUN = 65,  // the chance that its own hit stuns it
    PLAYER_HP_ABSORB = 66,
    PLAYER_DAMAGE_REFLECT = 67,
    PLAYER_DAMAGE = 68,
    PLAYER_EXTRA_DAMAGE = 69,
    PLAYER_VOICE = 76,
    PLAYER_STATS = 77,
};

// What a base building, a base unit or a gold storage is at.
enum eWorkState : uint8_t { WORK_IDLE = 0, WORK_UPGRADING = 1, WORK_PRODUCING = 2 };

// One hero, army unit, vehicle or part of the base that the account owns or can
// unlock, and the pattern that battle units are made from. Its tables and its
// progress give every other number; calBaseStat computes them anew after each
// change. The text of the base is its name in the colour of its grade.
class PlayerInfo : public Stat {
public:
    PlayerInfo();
    PlayerInfo(const PlayerInfo&) = delete;
    PlayerInfo& operator=(const PlayerInfo&) = delete;

    void paste(const PlayerInfo& other);
    void initSkill();
    void resetGear() { gear = {}; }

    // ---- Stats ----
    // The factor makes it stronger: HP and attack, for units defence as well.
    void calBaseStat(float factor);
    int calStat(int value, int extraLevels) const;  // grown with the level
    int getPower() const;
    int getNextLevelTotalPower() const;
    void setUpgradeItemInfo();

    // ---- Upgrades: "consume" pays for them ----
    void doLevelUp(bool consume);
    void doEnchant(bool consume);
    void doEvolution(bool consume);
    void doOpen(bool consume);
    int doAddLevelUpExp(int amount);  // returns the levels gained

    // These tell the player what is short.
    bool canLevelup();
    bool canEnchant() { return enchant.canUpgrade(); }
    bool canEvolution() { return evolution.canUpgrade(); }
    bool canOpen();

    int getLevelupCost() const { return levelUp.goldCost(); }
    int getEnchantCost() const { return enchant.goldCost(); }
    int getEvolutionCost() const { return evolution.goldCost(); }
    int getOpenCost() const;
    bool isMaxLevel() const;
    bool isMaxGrade() const;
    bool isMaxEvolution() const;
    bool isLevelUpLimit() const;         // as high as the account
    static int findUnlockLevel(int id);  // the account level that brings a part of the base or a vehicle
    bool checkCanUpgrade();              // sets the badges
    int getEnchantCount() const;
    int getItemEnchantCount() const;
    int getItemEvolutionCount() const;

    // ---- Gear ----
    void addGear(ItemInfo* item, bool recalculate);
    void removeGear(ItemInfo* item);
    void doSetCostumeIdx();  // three pieces of a set change the hero's looks

    // ---- Experience gauge ----
    static int getTotalExp(int level);  // from this level to the next
    int getExp();
    void procExpGauge();

    // ---- Whether it may fight once more today, or in these eight hours ----
    // Both forget a hero's uses of the time before.
    static constexpr int heroUses = 5;  // others fight once
    bool checkUseCampBattle();
    bool checkUseInfinityBattle();

    void playEffect() const;  // its voice

    // ---- From the server, after the record's uid and id ----
    void setHeroInfoForNet(BInPacket& packet, uint64_t newUid, int id);
    void setUnitInfoForNet(BInPacket& packet, uint64_t newUid, int id);
    void setPlayerInfoForNet(BInPacket& packet, uint64_t newUid, int id, int kind);

    KSTicker ticker;
    static constexpr int activeSkills = 3;
    // Heroes have them and 3 passive ones, army units active 0 and 1, passive 3 and 4.
    std::array<SkillInfo, 6> skills;
    std::string resourceName;  // of its animation
    std::array<ItemInfo*, ItemInfo::slots> gear{};
    std::array<int, BUFF_TYPES> gearBonus{};
    uint64_t uid = 0;
    int listIndex = 0;  // in the account's list, kept by decks and files

    uint8_t campUses = 0;
    _FILETIME campLastUse;
    uint8_t infinityUses = 0;
    _FILETIME infinityLastUse;
    bool onCampMission = false;
    bool onGuildMission = false;

    // ---- Parts of the base ----
    eWorkState workState = WORK_IDLE;
    bool upgrading = false;
    bool productionFinished = false;
    bool upgradeFinished = false;
    _FILETIME workEnd;

    // ---- What upgrades cost ----
    UpgradeItems levelUp;  // of army units: the price of unlocking them
    int unlockLevel = 0;   // parts of the base: the account level that brings them
    UpgradeItems enchant;
    UpgradeItems evolution;

    // ---- Badges ----
    bool isNew = false;
    bool newGearBadge = false;
    bool levelUpBadge = false;
    bool enchantBadge = false;
    bool evolutionBadge = false;
    bool gearBadge = false;
    bool skillBadge = false;
    bool upgradeBadge = false;  // any of them

    int gaugeLevel = 0;
    float gaugeSpan = 0;
    float gaugeValue = 0;
    bool gaugeLevelUp = false;
    int levelSpan = 0;
    int levelExp = 0;

protected:
    // Where a row names one of the skills.
    struct SkillPlace {
        int skill;
        int column;
        int skillClass;
    };
    static std::span<const SkillPlace> skillPlaces(int kind);  // of heroes and army units
    void setSkill(const SkillPlace& place, int level);
    void setOwned(uint64_t newUid, int id, int kind);

private:
    struct SlotColumn {
        int slot;
        int column;
    };

    void startExpGauge();

    void calHeroStat(float factor);
    void calUnitStat(float factor);
    void calVehicleStat(float factor);
    void calZombieStat(float factor);
    void calBaseUnitStat(float factor);
    void calBuildingStat();
    void calGoldStorageStat();

    void copyColumns(std::span<const SlotColumn> columns);
    void setGrownStats(float factor, float defenceFactor);
    void setCooldowns(int attack, int skill);
    void setNames();
    void clearSkills();
    void setOwnSkill(int index, int column, int skillClass);
    void openSkills();
    void saveBaseStat();
    void calPassiveAddStat();
    void capStats();

    void addGearOption(int type, int value);
    void calEquipItemAddStat();

    void getUnitEnchantData();
    void getUnitEvolutionData();
    void setLevelUpItems(int firstColumn);

    bool checkCanOpen();
    bool checkBaseLevelUp();
    void checkHeroBadges();
    void checkUnitBadges();
    void checkSkillBadges();

    // Army units: their rows of the tables, and what these add in percent.
    int enchantRow = -1;
    int enchantBonus = 0;
    int evolutionRow = -1;
    int evolutionBonus = 0;
};
