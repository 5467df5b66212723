#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Classes/Game/Data/ClientUserInfo.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"

class Player;

// Hero battles, the league: the decks fight by themselves, the player plays cards.
class HeroBattleInfo {
public:
    static constexpr int teamSize = 4;

    struct BuffCard {
        float level = 0;  // what the cards played so far add
        float increment = 0;
        float cap = 0;
    };
    // Of a deck member, before cards.
    struct BaseStats {
        int attack = 0;
        int minAttack = 0;
        int defence = 0;
        int critical = 0;
        int dodge = 0;
    };

    // What the server counts since the player set out.
    struct Run {
        int streak = 0;         // of victories
        int continueValue = 0;  // shown with the choice to go on
        int runValue = 0;       // shown at the end
        int coins = 0;
    };

    HeroBattleInfo();
    void setBuffCard();
    void resetInfo();
    void setDefaultHeroStat();
    static std::string percentText(float share);  // of a card: "5.00%"

    NormalBattleInfo deck;
    Run run;
    ClientUserInfo opponent;
    std::array<BuffCard, 4> cards;
    std::array<BaseStats, teamSize> baseStats;
    std::array<Player*, teamSize> opponentUnits{};
    uint64_t battleValue = 0;
    float reentryTimer = 0;
    bool waveBonus = false;  // the team starts the next wave with a tenth more HP
    int league = 0;          // the last that the player was told he is in
    int rankersLeague = 0;   // whose best the deck lists
};
