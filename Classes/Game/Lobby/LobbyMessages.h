#pragma once

#include <string>

#include "engine/FileTime.h"
#include "engine/animation/KSTicker.h"

// Whose fulfilment a quest's line tells.
enum eQuestMessage { MESSAGE_DAILY_QUEST = 0, MESSAGE_MAIN_QUEST = 1 };

// A line that shows over the screens for a moment.
struct GAME_MSG {
    std::string text;
    int type = 0;

    int phase = 0;
    float timer = 0;  // of the phase: its alpha or the seconds left
    float rise = 0;   // how far the line has drifted up
    KSTicker ticker;
};

// The type of a broadcast that waits for its time. All others are the system's.
constexpr int BROADCAST_NOTICE = 0;

// An announcement that crosses the screen.
struct BROADCAST_MSG : GAME_MSG {
    _FILETIME start;  // of a notice
    bool repeat = false;
    int interval = 0;  // seconds
    int repeatsLeft = 0;

    float scroll = 0;
};
