#pragma once

#include <string>

#include "engine/text/KSUtil.h"

// What several parts of the screens of heroes and units draw from "mode", and how they write numbers.
namespace roster {

enum Art {
    ROW_LEVEL_BURST = 35,
    ROW_SCREEN = 69,
    ROW_LOCKED_TABS = 73,
    ROW_STATS = 74,

    FRAME_BACKGROUND = 0,
    FRAME_FOREGROUND = 1,
    FRAME_TAB_PANEL = 2,
    FRAME_ENTRY = 40,  // the area of an icon
    FRAME_FIRST_LOCKED_TAB = 9,

    // Of a line of stats.
    OBJECT_STAT_NAME = 1,
    OBJECT_STAT_VALUE = 2,
};

constexpr int textPower = 375;

// With separators. Where there is little room, a large one is abbreviated.
inline std::string numberText(int value) { return KSUtil::addComma(std::to_string(value)); }
inline std::string shortNumberText(int value) { return KSUtil::shortNumber(value); }

}  // namespace roster
