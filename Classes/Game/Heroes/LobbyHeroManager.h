#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

class ItemInfo;
class PlayerInfo;
class SkillInfo;

// The heroes, with their skills and gear. The screen of the units uses its skills too.
class LobbyHeroManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HEROES;

    void setHeroInfo(PlayerInfo* hero) { selectedRecord = hero; }

    PlayerInfo* selectedRecord = nullptr;
    SkillInfo* levelledSkill = nullptr;  // of the last request
    int enchantResult = 0;               // levels that the gear has gained, 0 when it failed
    ItemInfo* selectedGear = nullptr;
};
