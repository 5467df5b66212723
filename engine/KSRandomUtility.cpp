#include "engine/KSRandomUtility.h"

#include <limits>

#include "platform/services/Clock.h"

std::mt19937 KSRandomUtility::m_randomEngine;

uint32_t KSRandomUtility::initRandomEngine() {
    const auto seed = static_cast<uint32_t>(platform::Clock::now() / 1'000'000);
    changeRandomSeed(seed);
    return seed;
}

void KSRandomUtility::changeRandomSeed(uint32_t seed) { m_randomEngine.seed(seed); }

// The draws are cut into buckets of equal size; what is left over at the top is
// drawn again, so that every value is equally likely.
int KSRandomUtility::getRandomIntValue(int low, int high, std::mt19937& engine) {
    const uint32_t range = static_cast<uint32_t>(high) - static_cast<uint32_t>(low) + 1;
    const uint32_t bucket = range == 0 ? 1 : std::numeric_limits<uint32_t>::max() / range;
    uint32_t draw = engine();
    while (range != 0 && draw >= range * bucket) draw = engine();
    return static_cast<int>(static_cast<uint32_t>(low) + draw / bucket);
}

float KSRandomUtility::getRandomFloatValue(float low, float high, std::mt19937& engine) {
    return low + static_cast<float>(engine() / 0x1p32) * (high - low);
}

int randomBelow(int n) { return n > 0 ? KSRandomUtility::getRandomIntValue(0, n - 1) : 0; }
