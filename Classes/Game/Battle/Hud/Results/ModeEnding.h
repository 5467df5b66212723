#pragma once

#include <array>
#include <cstdint>

class InGameUI;

// What sets one mode's victory or defeat screen apart. Beyond that all of them are alike: the
// battle slows down, the server is told, numbers count up, and a tap leads back to the lobby.
struct ModeEnding {
    enum Poses {
        NO_POSES,
        OWN_SIDE_CHEERS,  // once
        ENEMIES_FALL,     // these two in each frame, and the other side cheers
        OWN_SIDE_FALLS,
    };
    enum Dim { NO_DIM, DIM_AT_ONCE, DIM_AFTER_REPLY };

    struct Number {
        int object = 0;
        int64_t (*value)() = nullptr;  // null: there is none
        bool grouped = false;          // by thousands, and in short when it is long
    };
    static constexpr int noRow = -1;

    // Of an eBattleType. Null for one that has screens of its own.
    static const ModeEnding* of(int battleType, bool won);

    int battleType = 0;
    Poses poses = NO_POSES;
    Dim dim = NO_DIM;
    float slowSeconds = 1.5f;    // 0: the server is told at once
    bool slowUntilReply = true;  // else the battle goes on in real time meanwhile

    void (*report)(bool won) = nullptr;  // null: it never hears of this battle
    void (InGameUI::*refused)() = nullptr;
    float pauseSeconds = 0;  // between its reply and the screen

    int row = noRow;  // of "gamewon" or "gameover". A defeat without one is the title alone
    std::array<Number, 3> numbers{};
    bool namesDamage = false;
    bool showsFirstReward = false;
    bool opensRewards = false;  // in their popup, after the tap
};
