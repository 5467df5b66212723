#pragma once

// The hero battle's lobby in the set "raid".
namespace LeagueArt {

enum Row { ROW_LEAGUE = 2, ROW_BACKDROP = 14, ROW_TABS = 16 };

enum Frame {
    FRAME_COINS = 0,
    FRAME_FLOOR = 1,  // its area is the room that each of the two panels needs
    FRAME_ENTRIES = 2,
    FRAME_DECK_KEY = 3,
    FRAME_TEAM = 4,
    FRAME_COINS_AREA = 5,
    FRAME_RANKER = 6,
    FRAME_RANKER_TEXTS = 7,
    FRAME_START_KEY = 8,
    FRAME_LIST = 9,
    FRAME_RANKER_KEY = 10,
    FRAME_REWARDS_KEY = 12,
    FRAME_RANKING_PANEL = 14,
    FRAME_EMBLEMS = 21,
    FRAME_STANDING = 25,
    FRAME_PLAYER = 26,
    FRAME_HERO_TEXTS = 27,
    FRAME_EXP_BACK = 28,
    FRAME_EXP_BAR = 29,
    FRAME_RANKER_POPUP = 30,
    FRAME_RANKER_CLOSE = 31,
};

enum Ticker { TICKER_BACKDROP, TICKER_TEAM, TICKER_COINS, TICKER_HERO, TICKER_ANNOUNCEMENT };

constexpr int leagues = 5;
constexpr float faceSize = 0.55f;  // of a ranker's first member

}  // namespace LeagueArt
