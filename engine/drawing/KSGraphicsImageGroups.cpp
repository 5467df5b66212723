/*
 * Loads picture groups from .gid files into a fixed set of slots and frees them by use count.
 * groupSlots maps names to slots and has to agree with groups, so readGID and freeLockGIDIdx
 * change both. getGIDIdx adds a user and freeGIDIdx takes one away; a lock holds off freeGIDIdx,
 * while the freeLock calls ignore it.
 */
#include <algorithm>

#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSFile.h"

int KSGraphics::findSlot(const SlotsByName& slots, std::string_view name) {
    const auto found = slots.find(name);
    return found == slots.end() ? -1 : found->second;
}

int KSGraphics::loadGID(std::string_view name, float scale, bool loadTextures) {
    // A group that is already loaded gains a user here, and the answer is still -1.
    if (getGIDIdx(name) >= 0) return -1;

    const int slot = findEmptyGID();
    if (slot < 0) return -1;
    const int pictures = loadTextures ? KSGid::ALL_PICTURES : KSGid::NO_PICTURES;
    return readGID(slot, name, scale, pictures) ? slot : -1;
}

// Reads a single picture, into the group's own slot if it is loaded and otherwise into a free one.
int KSGraphics::loadGIDOneImage(std::string_view name, int image, float scale) {
    int slot = getGIDIdx(name);
    if (slot < 0) slot = findEmptyGID();
    if (slot < 0) return -1;
    return readGID(slot, name, scale, image) ? slot : -1;
}

bool KSGraphics::readGID(int slot, std::string_view name, float scale, int pictures) {
    // Opened before the slot is touched, so a missing file leaves the slot as it was.
    const auto content = KSFile::Instance()->mapFileFromRes(std::string(name) + ".gid", "res/Ani/");
    if (!content) return false;

    KSGid& group = groups[slot];
    group.read(*content, pictures);
    group.name = name;
    group.scale = scale;
    if (group.loaded) return true;

    group.loaded = true;
    group.useCount = 1;
    groupSlots[group.name] = slot;

    // A set that lost its group to a forced free must not take this one for it.
    for (KSAnimationInfo& ani : animations) {
        ani.formerGroupSlots.erase(slot);
        for (size_t i = 0; i < ani.groupNames.size(); ++i) {
            // Sets that know the slot under the same name keep it.
            if (ani.groupSlots[i] == slot && ani.groupNames[i] != name) ani.groupSlots[i] = -1;
        }
    }
    return true;
}

int KSGraphics::findGID(std::string_view name) const { return findSlot(groupSlots, name); }

int KSGraphics::getGIDIdx(std::string_view name) {
    const int slot = findGID(name);
    if (slot >= 0) ++groups[slot].useCount;
    return slot;
}

int KSGraphics::findEmptyGID() const {
    const auto free = std::ranges::find(groups, false, &KSGid::loaded);
    return free == groups.end() ? -1 : static_cast<int>(free - groups.begin());
}

void KSGraphics::setGidLock(std::string_view name, bool lock) {
    const int slot = findGID(name);
    if (slot >= 0) groups[slot].locked = lock;
}

void KSGraphics::freeGIDIdx(int slot, bool force) {
    KSGid& group = groups[slot];
    // A lock returns before the count goes down, even with force.
    if (!group.loaded || group.locked) return;
    // With two users the first call leaves 1 and the second frees the group; force frees it at
    // once.
    if (--group.useCount <= 0 || force) freeLockGIDIdx(slot);
}

void KSGraphics::freeGIDResID(std::string_view name) {
    const int slot = findGID(name);
    if (slot >= 0) freeGIDIdx(slot, true);
}

void KSGraphics::freeLockGIDResID(std::string_view name) {
    const int slot = findGID(name);
    if (slot >= 0) freeLockGIDIdx(slot);
}

void KSGraphics::freeLockGIDIdx(int slot) {
    // Needs the name, so it comes before the slot is emptied.
    groupSlots.erase(groups[slot].name);
    groups[slot] = {};
}

void KSGraphics::freeGIDAll() {
    for (int slot = 0; slot < static_cast<int>(groups.size()); ++slot) freeGIDIdx(slot, true);
}

void KSGraphics::freeLockGIDAll() {
    for (int slot = 0; slot < static_cast<int>(groups.size()); ++slot) freeLockGIDIdx(slot);
}
