#pragma once

#include <array>
#include <functional>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Lobby/TermsPage.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/KSUICanvas.h"
#include "platform/widgets/EditBox.h"

// The settings, over any screen of the lobby, and the page about the player's account. A choice
// holds and is stored at once; the server hears of the notifications when the window closes.
class LobbyOption : public KSUICanvas, public platform::EditBoxDelegate {
public:
    static constexpr eLobbyState lobbyState = LOBBY_OPTION;
    static constexpr int accountTab = 4;  // a page without the window and its tabs
    enum Tab { TAB_OPTIONS = 0, TAB_GAME_INFO = 1, TAB_NOTIFICATIONS = 2, TABS = 3 };
    // What lies over the window, its sub-state.
    enum Inner { INNER_NONE = 0, INNER_TERMS, INNER_PRIVACY, INNER_COUPON, INNER_REWARDS };

    LobbyOption();
    ~LobbyOption() override;
    using KSUICanvas::init;
    void init(int firstTab);
    void release() override;
    void paint() override;

    void doButtonSelectTap(int newTab) { setTap(newTab); }
    void doButtonHide();

    // ---- Options and notifications ----
    void doButtonLowGraphicMode(bool low);
    void doButtonEffect(bool on);
    void doButtonMusic(bool on);
    void doButtonReventScreenOff(bool keepOn);
    void doButtonPushOnOff(int kind, bool on);
    static void sendPushSwitches();  // the account's, to the server

    // ---- About the game ----
    void doButtonSupport();
    void doButtonTermsOfUse() { doButtonShowTerms(TERMS_OF_USE); }
    void doButtonPrivacyPolicy() { doButtonShowTerms(TERMS_PRIVACY); }
    void doButtonOfficialCafe();
    void doButtonLogOut();

    // ---- Coupons ----
    void doButtonEnterCoupon();
    void doButtonGetCoupon();
    void doButtonHideCoupon();
    void editBoxEditingDidBegin(platform::EditBox& box) override;
    void editBoxTextChanged(platform::EditBox& box, const std::string& text) override;
    void editBoxReturn(platform::EditBox& box) override;

private:
    // ---- The window ----
    bool isActive() const { return subState == INNER_NONE; }
    void setTap(int newTab);
    void setScroll(int rows, int area, int rowArt, int rowFrame);
    void drawWindow();
    void drawInnerPopup();
    void drawKey(int row, int frame, void (LobbyOption::*action)(), bool active);
    void drawRows(void (LobbyOption::*drawRow)(int, Vec2));

    // ---- Options and notifications ----
    // The two sides of a switch are an object and the next one.
    struct SwitchArt {
        int row;
        int frame;
        int onObject;
    };
    void drawSwitch(const SwitchArt& art, Vec2 pos, bool isOn, const std::function<void(bool)>& choose,
                    SCROLL* list);
    void drawOptionRow(int row, Vec2 pos);
    void drawNotifications();
    void drawNotificationPair(int row, Vec2 pos);
    void sendChangedSwitches();

    // ---- About the game ----
    void drawGameInfo();
    void doButtonShowTerms(eTermsPage page);
    void doActionLogOut();

    // ---- Coupons ----
    void setCoupon();
    void removeCouponBox();
    void drawCoupon();
    void doNetGetCouponOk();
    void doCouponRewardError();
    void doCouponRewardOk();

    // ---- The account ----
    void setScrollAccountInfo();
    void drawAccountInfo();
    void setAccountTexts();
    void drawAccountScrollBar();

    UserDataManager* const account;
    int tab = TAB_OPTIONS;
    KSGraphics::DragArea formerDragArea;             // of the screen beneath
    std::array<bool, PUSH_SWITCHES> sentSwitches{};  // as the server has them
    TermsPage terms;
    KSUICanvas couponPopup;
    std::string couponText;
};
