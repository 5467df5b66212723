#pragma once

#include <vector>

#include "Classes/Game/Lobby/ArtScreen.h"
#include "Classes/Game/Lobby/LobbyState.h"

class PlayerInfo;

// The base's management: its defences, the buildings that help in battle, or the vehicles, each in
// a row with its upgrade. A fourth mode puts the towers into their places.
class LobbyCommanderManager : public ArtScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_COMMANDER;

    // The menu has an entry for each but the last.
    enum Mode { MODE_DEFENCES = 0, MODE_BUILDINGS = 1, MODE_TOWERS = 2, MODE_VEHICLES = 3 };

    LobbyCommanderManager() : ArtScreen("raid") {}
    void init() override;
    void paint() override;

    // ---- The list ----
    void setMode(int newMode);
    void doButtonMode(int entry);            // only once its tutorial has been reached
    PlayerInfo* getPlayerInfo(int i) const;  // null outside the list
    // Selects it and scrolls there, if the mode lists it.
    void showObject(const PlayerInfo* record);
    void doButtonBack();

    // ---- Upgrades, by the place in the list ----
    void doButtonList(int i);  // starts one, or offers to finish the one that runs
    void doButtonFinishUpgrade(int i);
    void doButtonFinishUpgradeNow(int i);

    // ---- Towers ----
    void doButtonSelectTower(int i);
    void doButtonSelectTowerPos(int slot);
    static int getTowerImageIdx(int code);  // -1 for none

    PlayerInfo* selectedObject = nullptr;  // the reply to an upgrade writes its end into it

private:
    // ---- The list ----
    void setScroll(int listMode);
    PlayerInfo* select(int i);  // null outside the list: the selection stays then
    bool isMenuOpen(int entry) const;
    void doNetUpdateTowerSlotOK();

    // ---- The frame ----
    void drawMenu(bool active);
    void drawMenuEntry(int entry, Vec2 pos, bool active);
    void drawHelpButton(bool active);

    // ---- The rows ----
    void drawList(bool active);
    void drawRow(int i, Vec2 pos, bool active);
    void drawLockedRow(int i, Vec2 pos);
    void drawOneBaseInfo(const PlayerInfo& record, Vec2 pos);  // and a vehicle's
    void drawOneTechInfo(const PlayerInfo& record, Vec2 pos);
    void drawUpgrade(int i, Vec2 pos, bool active);
    void drawLevelupEffect(Vec2 pos);

    // ---- Upgrades ----
    void doShowFinishUpgradeNow(int i);
    void doNetLevelupStart();
    void doNetLevelupOK();
    void doNetError() { subState = 0; }

    // ---- Towers ----
    void drawTowerEditor(bool active);
    void drawTowerChoice(int i, bool active);
    void drawTowerSlot(int slot, bool active);
    bool fitsSlot(int slot) const;  // the selected tower
    void procPulse();

    int mode = MODE_DEFENCES;
    struct Row {
        int code = 0;
        float marquee = 0;
    };
    std::vector<Row> rows;
    SCROLL menuScroll;

    bool showsLevelup = false;  // on the selected row
    KSTicker levelupTicker;
    float pulse = 0;  // of the selected tower's preview
    float pulseTarget = 1;
};
