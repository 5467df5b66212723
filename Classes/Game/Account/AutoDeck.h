#pragma once

#include <functional>

class NormalBattleInfo;
class PlayerInfo;

// Fills a deck with the strongest who pass the mode's test. A leader who passes it stays, since
// the player has chosen him.
void setAutoDeck(NormalBattleInfo& deck, const std::function<bool(PlayerInfo&)>& mayFight);
