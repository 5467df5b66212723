#pragma once

#include <initializer_list>

#include "Classes/Game/Data/DataKind.h"

class BInPacket;

// The blocks in which many replies carry rewards. Each is read, put into the account
// and queued for the reward popup. Gear and base objects are the account's own blocks:
// setGearRewardForNet and setObjcetDataForNet.
namespace RewardBlocks {

// Empties the queue and forgets what had opened.
void start();
// Once all rewards are there: what they open, and the lobby's badges.
void finish();
// A reply of nothing but rewards of all kinds, from start to finish.
void takeAll(BInPacket& packet);

// Of each currency the gain and, only when that isn't 0, the new total.
void currencies(BInPacket& packet, std::initializer_list<eItemId> items);
void allCurrencies(BInPacket& packet);
bool experience(BInPacket& packet);  // whether there was any
void item(BInPacket& packet);
void items(BInPacket& packet);

// A currency of which only the new total came: queued when it has grown.
void newTotal(eItemId item, int total);
// What the account gains, or loses, by this new total.
int gainBy(eItemId item, int total);

}  // namespace RewardBlocks
