#pragma once

#include <array>
#include <string>
#include <vector>

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Lobby/TermsPage.h"
#include "Classes/Game/Shop/ShopList.h"
#include "engine/ui/KSBUTTON.h"
#include "engine/ui/KSUICanvas.h"

class EventInfo;

enum eShopTab {
    SHOP_TAB_NONE = -1,
    SHOP_TAB_PACKAGES = 0,
    SHOP_TAB_UNIT = 1,
    SHOP_TAB_GEAR = 2,
    SHOP_TAB_JEWEL = 3,
    SHOP_TAB_GOLD = 4,
    SHOP_TAB_STAMINA = 5,
    SHOP_TABS = 6,
};

// What lies over the shop, as its sub-state.
enum eShopPopup {
    SHOP_IDLE = 0,
    SHOP_REWARDS = 3,
    SHOP_UNIT_CHEST = 4,
    SHOP_GEAR_CHEST = 5,
    SHOP_MILEAGE = 6,
    SHOP_TERMS = 7,
};

// The main shop, over whatever screen is current: packages and jewels for real money, summons,
// gold and stamina for the game's own, and the mileage that bought jewels bring. Each tab is a
// strip of cards. The replies credit the goods; the shop only asks and shows.
class LobbyNewShopManager : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_SHOP;

    void init() override;
    void paint() override;
    void doButtonHide();

    // ---- Tabs ----
    void doButtonTapChange(int newTab);  // asks the server for its prices first
    void doNetTapChangeOk(int newTab) { setTap(newTab); }
    void setTap(int newTab);

    int tab = SHOP_TAB_NONE;

    // ---- Packages, jewels, gold and stamina: offers by their place in the lobby's lists ----
    void doButtonBuyPackage(const EventInfo* package);
    void doButtonBuyJewel(int offer);
    void doButtonBuyCoinPopup(int offer);
    void doButtonBuyStaminaPopup(int offer);

    // ---- Summons, by eSummonKind ----
    void doButtonBuyUnitSummonPopup(int kind);
    void doButtonBuyGearSummonPopup(int kind);

    struct Summon {
        int currency = 0;  // an item's id
        int price = 0;
    };
    using Summons = std::array<Summon, 3>;
    Summons unitSummons;
    Summons gearSummons;

    // ---- Mileage ----
    void doShowMileagePopup(int grade, bool reached);
    void doButtonMileageReward(int grade, int reward);
    void doButtonPopupHide();

    // ---- Terms ----
    void doButtonShowTerms();

private:
    static constexpr int rowWindow = 31;  // of "store", which is mainAni

    // ---- The window ----
    void drawShop();
    void drawTabs(bool active);
    void drawPopup();
    void procGuideQuestMove();
    void showRewards();
    void doButtonConfirm() { subState = SHOP_IDLE; }

    TermsPage terms;

    // ---- The strip of the current tab ----
    struct Card {
        int row = 0;
        int frame = 0;
        float gap = 0;  // before it, x aniScale
    };
    std::vector<Card> cards() const;
    void setScroll();
    void drawStrip(bool active);
    // Each writes the card's texts for its next draw, and returns what a press does.
    ButtonAction fillCard(int index, const Card& card);
    ButtonAction fillPackage(int index, const Card& card);
    ButtonAction fillJewelOffer(int offer, const Card& card);
    ButtonAction fillChargeOffer(int offer, const Card& card);
    ButtonAction fillSummon(int kind, const Card& card);
    void setCardText(const Card& card, int object, const std::string& text);

    ShopList strip;

    // ---- Packages, jewels, gold and stamina ----
    static std::vector<const EventInfo*> sortedPackages();
    static void askToBuy(int currency, int price, std::function<void()> yes);
    void setAmountText(const Card& card, int name, int amount);
    void doIAPBuyPackageOk(int event);
    void doNetIAPBuyPackageOk(int event);
    void doNetBuyPackageShopOk();
    void doIAPBuyJewelOk(int item);
    void doNetIAPBuyJewelOk(int item);
    void doNetBuyJewelOk();
    void doButtonBuyCoin(int offer);
    void doNetBuyCoinOk();
    void doButtonBuyStamina(int offer);
    void doNetBuyStaminaOk();

    // ---- Summons ----
    static bool isFreeSummon(int summonTab, int kind);
    void doButtonBuyUnitSummon(int kind);
    void doButtonBuyGearSummon(int kind);
    void summon(int summonTab, int kind);
    void doNetChestOpenOk(eShopPopup chest);
    void doNetChestOpenError() { subState = SHOP_IDLE; }
    void doButtonRewardOk();

    // ---- Mileage ----
    static int mileageGradesReached();
    void drawMileageGauge(bool active);
    void drawMileagePopup();
    void drawMileageReward(int reward);
    void doNetMileageRewardOk();

    KSUICanvas mileagePopup;
    int mileageGrade = 0;  // that the popup shows
    bool mileageReached = false;
};
