/*
 * Gives names to places in an animation set, each an Art of a row and a frame, so that the drawing
 * code needs no bare numbers.
 */
#pragma once

#include "Classes/Game/Modes/Screens/ModeLobby.h"

// The hero battle's lobby in the set "raid".
namespace LeagueArt {

// The arts below all lie in ROW_LEAGUE and differ by frame alone; the backdrop and the tabs have
// rows of their own.
enum Row { ROW_LEAGUE = 2, ROW_BACKDROP = 14, ROW_TABS = 16 };

using Art = ModeLobby::Art;
constexpr Art artCoins{ROW_LEAGUE, 0};
constexpr Art artFloor{ROW_LEAGUE, 1};  // its area is the room that each side needs
constexpr Art artEntries{ROW_LEAGUE, 2};
constexpr Art artDeckKey{ROW_LEAGUE, 3};
constexpr Art artTeam{ROW_LEAGUE, 4};
constexpr Art artCoinsArea{ROW_LEAGUE, 5};
constexpr Art artRanker{ROW_LEAGUE, 6};
constexpr Art artRankerTexts{ROW_LEAGUE, 7};
constexpr Art artStartKey{ROW_LEAGUE, 8};
constexpr Art artList{ROW_LEAGUE, 9};
constexpr Art artRankerKey{ROW_LEAGUE, 10};
constexpr Art artRewardsKey{ROW_LEAGUE, 12};
constexpr Art artRankingPanel{ROW_LEAGUE, 14};
constexpr Art artEmblems{ROW_LEAGUE, 21};
constexpr Art artStanding{ROW_LEAGUE, 25};
constexpr Art artPlayer{ROW_LEAGUE, 26};
constexpr Art artHeroTexts{ROW_LEAGUE, 27};
constexpr Art artExpBack{ROW_LEAGUE, 28};
constexpr Art artExpBar{ROW_LEAGUE, 29};
constexpr Art artRankerPopup{ROW_LEAGUE, 30};
constexpr Art artRankerClose{ROW_LEAGUE, 31};

// Counts from 0 without gaps, so inserting an entry shifts the numbers of those after it.
enum Ticker { TICKER_BACKDROP, TICKER_TEAM, TICKER_COINS, TICKER_HERO, TICKER_ANNOUNCEMENT };

constexpr int leagues = 5;
constexpr float faceSize = 0.55f;  // of a ranker's first member

}  // namespace LeagueArt
