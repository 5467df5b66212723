#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"

class WarigariBattleInfo;

// The levels of Warigari, in which one hero defends a phone booth, and the day's entries. Whoever
// opens it asks the server first, with SendEnterWariGariRequest. Its selection is the chosen level.
class LobbyWarigariBattleManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WARIGARI;

    LobbyWarigariBattleManager();

    void init() override;
    void setState(int) override {}
    void paint() override { drawMain(true); }
    void drawMain(bool active);  // also beneath the choice of the hero

    void doButtonSelectStage(int level);
    void doButtonShowHeroList() { editDeck(DECK_MODE_WARIGARI); }
    void doButtonBack() { leaveLobby(); }
    void doButtonBattleStart();

private:
    void setLeader();
    void setScroll();
    void doNetBattleStartOk();

    void drawList(bool active);
    void drawLevelRow(int level, Vec2 pos, bool active);
    void drawEntries();
    void drawEnemies();

    WarigariBattleInfo& record;
    const Vec2 leftAnchor;
    const Vec2 rightAnchor;
};
