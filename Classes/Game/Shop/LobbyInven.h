#pragma once

#include "Classes/Game/Data/EtcItemInfo.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Shop/ListOverlay.h"

// The items that aren't gear, in a grid beside what the selected one is. The player sells them
// here, and opens boxes and summon tickets.
class LobbyInven : public ListOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_INVENTORY;
    enum Tab { TAB_ALL = 0, TAB_CELLS = 1, TAB_MATERIALS = 2, TAB_BOXES = 3 };
    enum State { STATE_GRID = 0, STATE_SELL = 1, STATE_USE = 2, STATE_REWARDS = 3, STATE_CHEST = 4 };

    LobbyInven();
    void paint() override;

    // ---- The grid ----
    void setScroll(int newTab) override;
    void doButtonInvenTap(int newTab) { setScroll(newTab); }
    void doButtonSelectItemInList(int position) { selectedPosition = position; }
    const EtcItemInfo* selectedItem() const;  // null past the end of the list

    // ---- Selling and using ----
    void doShowSellPopup();
    void doShowUsePopup();
    void doButtonSub();
    void doButtonAdd();
    void doButtonSell();
    void doButtonUseItem();
    void doButtonHide() override;  // the count popup, while there is one

    int count = 1;  // of the pieces to sell or use

private:
    void drawWindow() override;
    void drawTabs();
    void drawItemInfo();
    void drawActionKeys();
    void drawGridRow(int row, Vec2 pos);

    void drawAbove() override;
    bool chooseSelectedItem();
    void showCountPopup(State purpose);
    void drawCountPopup();
    void doNetSellOk();
    void doNetUseItemOk();
    void doButtonRewardOk();

    int selectedPosition = 0;  // stays when the list changes
    float nameMarquee = 0;

    KSUICanvas countPopup;
    EtcItemInfo chosenItem;  // a copy, since its stack goes with the last piece
};
