#pragma once

#include <vector>

#include "Classes/Game/Dialogue/SpeakerFace.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Shop/ShopList.h"
#include "engine/ui/KSUICanvas.h"

// As the screen's state. The account numbers its shops otherwise.
enum eItemShop {
    ITEM_SHOP_NONE = 0,
    ITEM_SHOP_BATTLE_COIN = 1,
    ITEM_SHOP_WORLD_BOSS = 2,
    ITEM_SHOP_JEWEL_EVENT = 3,
    ITEM_SHOP_HARVEST = 4,
    ITEM_SHOP_GUILD = 5,
};

// One of the five shops whose goods the server chooses for a while, each sold once. It is a
// screen of its own, so that overlays can lie over it, but looks like a popup: it paints the
// screen that it belongs to, and hands back to it as that one stands.
class LobbyShopManager : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_ONE_SHOP;

    void init() override;
    void release() override;
    void paint() override;
    void hideTrader() { trader.hide(); }  // before each frame: not all of them paint the shop

    // After the shop's info reply and the lobby's setState(). The kind is an eItemShop.
    void doButtonOnlyOneShop(int kind);
    void doButtonHideShop();

    // Goods by their place in the account's list.
    void doButtonItemBuyPopupShow(int index);
    void doButtonOneShopResetPopup();

private:
    void doNetOnlyOneShopOk();
    void setScrollShopOnlyOne();
    void handBack();

    // ---- Drawing ----
    Vec2 panelPos(float size) const;
    void drawShop();
    void drawStatus(Vec2 pos, int64_t secondsLeft);
    void drawItems(Vec2 pos, int64_t secondsLeft);
    void drawItem2(Vec2 pos, int index, bool grey, bool active);
    void drawTrader();

    // ---- Buying ----
    void doButtonBuyItem(int index);
    void doNetBuyItemOK(int index);
    void doButtonOneShopResetItemList();
    void doNetOneShopResetItemOk() { setScrollShopOnlyOne(); }

    ShopList list;
    std::vector<float> marquees;  // how far each name has scrolled
    SpeakerFace trader;
};
