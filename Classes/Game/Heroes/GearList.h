#pragma once

#include <vector>

#include "Classes/Game/Data/EtcItemInfo.h"

class ItemInfo;

enum eGearUpgrade { GEAR_UPGRADE_NONE = -1, GEAR_UPGRADE_LEVEL, GEAR_UPGRADE_ENCHANT, GEAR_UPGRADE_GRADE };

// What the gear tab lists of the account's inventory: the gear in the player's order, and
// behind it the stones that raise a grade.
class GearList {
public:
    static constexpr int capacity = 150;
    static constexpr int allTypes = 0;  // any other filter is a type + 1
    static constexpr int anySlot = -1;
    enum Arrangement { BY_GRADE = 0, BY_LEVEL = 1, BY_SLOT = 2 };

    struct Query {
        int hero = 0;  // his gear stands first
        int filter = allTypes;
        int arrangement = BY_GRADE;
        int slot = anySlot;
        bool forSale = false;
        int upgrade = GEAR_UPGRADE_NONE;  // lists the materials for the target
        const ItemInfo* target = nullptr;
    };

    // A running tutorial gets only the pieces that it has granted.
    void build(const Query& query);
    void clear() { *this = {}; }
    bool isOutdated() const;  // the inventory or the tutorial is another one by now

    int count() const { return static_cast<int>(pieces.size() + stones.size()); }
    const std::vector<ItemInfo*>& gear() const { return pieces; }
    // Null where the other of the two stands, and outside the list.
    ItemInfo* gearAt(int position) const;
    const EtcItemInfo* stoneAt(int position) const;

private:
    struct Source {
        bool operator==(const Source&) const = default;

        int pieces = -1;
        int stacks = -1;
        int tutorial = -1;
    };
    static Source currentSource();
    void addStones(int grade);

    std::vector<ItemInfo*> pieces;
    std::vector<EtcItemInfo> stones;  // copies: a stack is gone with its last stone
    Source source;
};
