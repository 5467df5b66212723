#pragma once

#include <array>
#include <string>

#include "Classes/Game/Data/PlayerInfo.h"

// A look that a hero gets from wearing a set of gear, and what the account has of that set.
class GearCostumeInfo {
public:
    struct Piece {
        int code = 0;  // 0: the set has none here
        int slot = 0;
        ItemInfo* owned = nullptr;  // the best of the account's
    };

    // From a row of "hero_costume".
    GearCostumeInfo(const PlayerInfo& hero, int row);
    static bool isListed(const PlayerInfo& hero, int row);

    void findOwnedPieces();  // anew whenever the account's gear has changed

    int costume = 0;
    PlayerInfo portrait;  // the hero in it, with no more than an icon needs
    std::array<Piece, ItemInfo::slots> pieces;
    std::string title;
    std::string description;

private:
    int heroCode = 0;
    int grade = 0;
    bool special = false;
};
