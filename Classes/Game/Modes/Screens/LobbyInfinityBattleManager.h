#pragma once

#include <array>
#include <vector>

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"

class InfinityBattleInfo;

// The floors of the infinity mode in a row, and the deck that takes on the current one. Its
// members go only so often in eight hours, so the player keeps changing it.
class LobbyInfinityBattleManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_INFINITY;

    LobbyInfinityBattleManager();

    void init() override;
    void paint() override { drawMain(subState == 0); }
    void drawMain(bool active);  // also beneath the deck's screen

    void doButtonBack() { leaveLobby(); }
    void doButtonDeck() { editDeck(DECK_MODE_INFINITY); }
    void doButtonAutoSetDeck();
    void doButtonBattleStart();

private:
    void setScroll();
    void doNetBattleStartOk();

    void drawList(bool active);
    void drawFloor(int floor, Vec2 pos);
    void drawListBottom(bool active);
    void drawPenalties(int floor, Vec2 pos);
    void drawRewards(int floor, Vec2 pos, bool active);
    void forVisibleFloors(const std::function<void(int floor, Vec2 pos)>& drawOne);
    void drawMembers();

    InfinityBattleInfo& record;
    std::vector<std::array<float, 3>> marquees;  // of each floor's penalties
};
