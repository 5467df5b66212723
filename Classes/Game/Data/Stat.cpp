#include "Classes/Game/Data/Stat.h"

#include <random>

namespace {

// Differs from one slot to the next and from one start to the next.
uint32_t maskOf(int slot) {
    static const uint32_t key = std::random_device()() | 1;
    return key * static_cast<uint32_t>(slot + 1);
}

}  // namespace

void Stat::setStat(int count) {
    masked.resize(count);
    reset();
}

void Stat::reset() {
    for (int slot = 0; slot < count(); slot++) set(slot, 0);
}

void Stat::set(int slot, int value) { masked[slot] = static_cast<uint32_t>(value) ^ maskOf(slot); }

int Stat::get(int slot) const { return static_cast<int>(masked[slot] ^ maskOf(slot)); }
