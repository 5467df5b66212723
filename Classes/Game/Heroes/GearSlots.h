#pragma once

#include <cstdint>
#include <vector>

class ItemInfo;

// The gear that the player has picked to sell or to use up, in the order of picking.
class GearSlots {
public:
    static constexpr int capacity = 10;

    // False when the slots are full or hold it already, and for gear that is worn.
    bool add(ItemInfo* gear);
    bool remove(const ItemInfo* gear);
    void clear() { pieces.clear(); }
    void discard();  // takes the gear out of the account too

    bool holds(const ItemInfo* gear) const;
    bool isEmpty() const { return pieces.empty(); }
    ItemInfo* last() const { return pieces.empty() ? nullptr : pieces.back(); }
    const std::vector<ItemInfo*>& all() const { return pieces; }
    std::vector<uint64_t> uids() const;
    int sum(int (*valueOf)(const ItemInfo*)) const;

private:
    std::vector<ItemInfo*> pieces;
};
