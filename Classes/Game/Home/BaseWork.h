#pragma once

#include <functional>

class PlayerInfo;

// The upgrades and productions of buildings, base units and vehicles, for the home base and for the
// base's management alike. The server takes the materials at an upgrade's start and the gold at its
// end, and its replies bring the new totals: nothing is paid here.
namespace BaseWork {

using Action = std::function<void()>;

constexpr int secondsToProduce = 3600;

// ---- Costs and times ----
int costOf(const PlayerInfo& record, int item);  // of its next level; 0 when that needs none
int secondsToUpgrade(const PlayerInfo& record);
double secondsLeft(const PlayerInfo& record);  // below 0 once the work is over
float shareDone(const PlayerInfo& record);     // 0 to 1
int finishNowPrice(const PlayerInfo& record);  // jewels

// ---- Asking the player and the server ----
// With the day's allowance used up, it says so instead.
void offerFinishNow(const PlayerInfo& record, Action yes);
// These send nothing for a record that isn't owned, while materials or gold are short, or before
// the time.
void requestUpgrade(const PlayerInfo& record, Action ok, Action error = nullptr);
void requestFinish(const PlayerInfo& record, Action ok, Action error = nullptr);
void requestFinishNow(const PlayerInfo& record, Action ok, Action error = nullptr);

// ---- What the server has granted ----
void startUpgrade(PlayerInfo& record);
void finishUpgrade(PlayerInfo& record, bool consume);  // only a tutorial pays by itself
void startProduction(PlayerInfo& record);
void finishProduction(PlayerInfo& record);

// ---- The phone's notifications ----
// Of a work's end. False when the player wants none at that time.
bool announceEnd(const PlayerInfo& record, int seconds);
constexpr int secondsBetweenHarvests = 300;  // a notification stands for all that end in a row
void announceAgain();                        // after the player has changed what he wants

}  // namespace BaseWork
