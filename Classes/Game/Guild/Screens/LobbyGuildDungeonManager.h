#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"

class GuildDungeonBattleInfo;
struct ViewGuildDungeonInfo;

// The guild's dungeons, side by side in a laboratory that the player drags along. Each has a
// panel from which its battle starts; the server hears nothing of it.
class LobbyGuildDungeonManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_DUNGEON;

    enum SubState { MAP = 0, PANEL = 1 };

    void init() override;  // a panel that was open stays so
    void paint() override;
    void drawMain(bool active);
    void touchPressEvent(float x, float y, int touchId) override;
    void touchMoveEvent(float x, float y, int touchId) override;

    void setMapPos(int dungeon);
    void doButtonBack();
    void doButtonSelectDungeon(int dungeon);
    void doButtonSetDeck();
    void doButtonStart();

private:
    // ---- The map ----
    void moveMap();
    void drawDungeonList(bool active);
    void drawBG(bool active, bool showDungeons);
    void drawTiles(Art tile, float parallax);
    void drawOneDungeon(Vec2 pos, int index, bool active);
    void drawMonster(ViewGuildDungeonInfo& dungeon, Vec2 pos);
    float progress() const;  // 0 to 1

    // ---- The panel ----
    void drawDungeonInfo(bool active);
    void drawRewards(const ViewGuildDungeonInfo& dungeon);
    void drawPanelKeys(int dungeonState, bool active);
    void doNetBattleStartOk() { enterBattle(); }

    GuildDungeonBattleInfo* record = nullptr;
    KSAnimationInfo* monsterAni = nullptr;
    int selectedDungeon = 0;

    // Of the map's middle, on the screen.
    float mapPos = 0;
    float mapTarget = 0;
    float touchAnchor = 0;
    float spacing = 0;
    float mapWidth = 0;
    float mapStart = 0;  // its left edge, from its middle
};
