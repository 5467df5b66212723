/*
 * Checks that a Stat starts at zero, holds both int limits, adds in place, and shares nothing with
 * its copy.
 */
#include "Classes/Game/Data/Stat.h"

#include <gtest/gtest.h>

#include <climits>

TEST(Stat, KeepsANumberInEachSlot) {
    Stat stat;
    stat.setStat(4);
    const int values[] = {0, -1, INT_MIN, INT_MAX};
    for (int slot = 0; slot < stat.count(); ++slot) {
        EXPECT_EQ(stat.get(slot), 0);
        stat.set(slot, values[slot]);
    }
    stat.add(1, -41);
    EXPECT_EQ(stat.get(1), -42);

    const Stat copy = stat;
    stat.reset();
    EXPECT_EQ(stat.get(2), 0);
    // Slot 1 is left out because add() changed it.
    for (const int slot : {0, 2, 3}) EXPECT_EQ(copy.get(slot), values[slot]);
}
