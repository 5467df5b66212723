#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Classes/Game/Data/BuffInfo.h"
#include "Classes/Game/Data/UpgradeItems.h"
#include "platform/ByteBuffer.h"

class BInPacket;
class PlayerInfo;

enum eGearStat {
    GEAR_ID = 0,
    GEAR_GRADE = 1,
    GEAR_LEVEL = 3,
    GEAR_SLOT = 4,     // 0 to 7
    GEAR_TYPE = 5,     // gear of one type feeds each other's level
    GEAR_SPECIAL = 6,  // a piece of a special set
    GEAR_EXP = 7,
    GEAR_MAX_LEVEL = 8,
    GEAR_ENCHANT = 9,
    GEAR_MAX_ENCHANT = 10,
    GEAR_OPTION_TYPE = 11,  // eBuffType
    GEAR_OPTION_VALUE = 12,
    GEAR_HERO = 14,  // whom it belongs to
    GEAR_SALE_PRICE = 15,
    GEAR_PICTURE = 16,
    GEAR_STATS = 17,
};

// One piece of hero gear.
class ItemInfo : public Stat {
public:
    static constexpr int slots = 8;

    enum Comparison : uint8_t { SAME = 0, BETTER = 1, WORSE = 2 };

    ItemInfo();
    explicit ItemInfo(BInPacket& packet);
    void Decode(BInPacket& packet, bool withExp);

    void calBaseStat();
    void paste(const ItemInfo& other);
    void copyTo(ItemInfo& other) const;  // as another player's copy: without uid and wearer

    int getEnchantRT() const;
    int getTotalExp(int level) const;  // from this level to the next
    int getExp();
    // Takes experience back when the amount is negative. Returns the levels gained.
    int addLevelExp(int amount);

    bool canEnchant() const { return enchant.canUpgrade(); }
    bool isMaxGrade() const { return enchant.isEmpty(); }
    int getEnchantCost() const { return enchant.goldCost(); }
    int getEnchantCount() const { return get(GEAR_ENCHANT); }
    int getEvolutionCount() const { return get(GEAR_GRADE); }

    void doLevelup();
    void doEnchant(int steps, bool protectedTry, bool consume);
    void doEnchantDown(bool protectedTry, bool consume);
    void doEvolution() { applyChange(); }  // after its id has changed
    void checkCanUpgrade();

    std::string getOptionText() const;  // all options, a line each

    // Its entry in the camp battle log.
    void save(ByteBuffer& buffer) const;
    void load(const ByteBuffer& buffer);

    uint64_t uid = 0;
    PlayerInfo* wearer = nullptr;
    std::array<BuffInfo, 4> options;
    UpgradeItems enchant;
    UpgradeItems protectedEnchant;  // for a try that can't lose a level

    // ---- Badges, and against what its hero wears in that slot ----
    Comparison comparison = SAME;
    bool upgradeBadge = false;
    bool levelUpBadge = false;
    bool enchantBadge = false;
    bool evolutionBadge = false;
    bool betterThanWorn = false;

    int levelSpan = 0;
    int levelExp = 0;

private:
    void calOptions();
    void setUpgradeItemInfo();
    int getItemEnchantRow() const;
    void applyChange();
    void checkWorn();
    void compareWithWorn();
};
