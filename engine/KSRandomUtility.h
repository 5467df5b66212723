#pragma once

#include <cstdint>
#include <random>

// All chance in the game comes from one general engine.
class KSRandomUtility {
public:
    // Seeds the engine with the time and returns the seed.
    static uint32_t initRandomEngine();
    static void changeRandomSeed(uint32_t seed);

    // Both ends included.
    static int getRandomIntValue(int low, int high, std::mt19937& engine = m_randomEngine);
    static float getRandomFloatValue(float low, float high, std::mt19937& engine = m_randomEngine);

    static std::mt19937 m_randomEngine;
};

// 0 to n - 1, and 0 when there is nothing to choose from.
int randomBelow(int n);
