/*
 * Keeps pointers to the picked gear in order, so the pieces must outlive their stay here. Since
 * add() refuses a piece that is already held, remove() takes out one entry at most.
 */
#include "Classes/Game/Heroes/GearSlots.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"

bool GearSlots::add(ItemInfo* gear) {
    if (pieces.size() == capacity || gear->wearer || holds(gear)) return false;
    pieces.push_back(gear);
    return true;
}

// The number of erased entries tells whether the piece was picked at all; for any other gear it is
// 0.
bool GearSlots::remove(const ItemInfo* gear) { return std::erase(pieces, gear) > 0; }

void GearSlots::discard() {
    // Emptied first: the account tells the screen of each piece that goes.
    for (ItemInfo* const gear : std::exchange(pieces, {})) UserDataManager::Instance()->removeGearItem(gear);
}

bool GearSlots::holds(const ItemInfo* gear) const { return std::ranges::find(pieces, gear) != pieces.end(); }

std::vector<uint64_t> GearSlots::uids() const {
    std::vector<uint64_t> list;
    for (const ItemInfo* const gear : pieces) list.push_back(gear->uid);
    return list;
}

int GearSlots::sum(int (*valueOf)(const ItemInfo*)) const {
    int total = 0;
    for (const ItemInfo* const gear : pieces) total += valueOf(gear);
    return total;
}
