#pragma once

#include <array>

// The enemies of one row of the table "enemy_group", and how many of each came.
struct EnemyGroup {
    struct Entry {
        int id = 0;
        int spawned = 0;
        int count = 0;
    };

    // Takes the pairs that name an enemy and a number, closed up. Returns the number of all.
    int load(int groupId);
    int total() const;

    std::array<Entry, 5> entries;
    int count = 0;  // entries in use
};
