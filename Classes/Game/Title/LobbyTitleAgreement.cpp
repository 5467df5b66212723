/*
 * Draws the agreement page and keeps its ticks until the player confirms them. openAgreement
 * switches the state and clears the ticks, and drawAgreement then paints the page with the terms
 * over it. Confirming stores the answers and lets the page close, and drawAgreement calls
 * enterRoad when getPopupScale returns true.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Settings.h"

namespace {

// The "login" animation.
enum AgreementArt {
    ROW_AGREEMENT = 0,
    FRAME_PAGE = 0,
    FRAME_FIRST_CHECK = 1,  // two for each: without and with its tick
    FRAME_FIRST_VIEW = 9,
    FRAME_CONFIRM = 11,
};

enum Check { CHECK_TERMS = 0, CHECK_PRIVACY = 1, CHECK_NIGHT = 2, CHECK_ALL = 3 };

}  // namespace

void LobbyTitle::openAgreement() {
    setState(TITLE_AGREEMENT);
    agreed = {};
    agreementPopup.openPopup();
}

void LobbyTitle::drawAgreement() {
    {
        const KSDrawGuard guard(*graphics);
        agreementPopup.startPopup();
        graphics->drawAniOneFrameCenter(loginAni, ROW_AGREEMENT, FRAME_PAGE, nullptr);
        drawAgreementButtons();
    }
    terms.draw();
    if (agreementPopup.getPopupScale()) enterRoad();
}

void LobbyTitle::drawAgreementButtons() {
    const auto drawButton = [this](int frame, ButtonAction action) {
        graphics->drawButton(loginAni, ROW_AGREEMENT, frame, frame, graphics->screenCentre, !terms.isOpen(),
                             std::move(action));
    };
    // The frames without and with a tick alternate, so the tick itself is the last addend:
    // CHECK_NIGHT takes frame 1 + 4 + 0 = 5 without it and 6 with it.
    for (int check = CHECK_TERMS; check <= CHECK_ALL; ++check)
        drawButton(FRAME_FIRST_CHECK + 2 * check + agreed[check],
                   [this, check](int) { doButtoneAgreeCheck(check); });
    for (const eTermsPage page : {TERMS_OF_USE, TERMS_PRIVACY})
        drawButton(FRAME_FIRST_VIEW + int{page}, [this, page](int) { terms.open(page); });
    // The night consent is optional, so it doesn't hold back the confirm button.
    if (agreed[CHECK_TERMS] && agreed[CHECK_PRIVACY])
        drawButton(FRAME_CONFIRM, [this](int) { doButtonAgreeConfirm(); });
}

void LobbyTitle::doButtoneAgreeCheck(int check) {
    agreed[check] = !agreed[check];
    // CHECK_ALL has been flipped by now, so the fill hands its new value to the others. Ticking
    // the others one by one leaves CHECK_ALL as it is.
    if (check == CHECK_ALL) {
        agreed.fill(agreed[CHECK_ALL]);
    } else if (!agreed[check]) {
        agreed[CHECK_ALL] = false;
    }
}

void LobbyTitle::doButtonAgreeConfirm() {
    UserDataManager::Instance()->pushSwitches[PUSH_NIGHT] = agreed[CHECK_NIGHT];
    platform::Settings& settings = platform::Settings::Instance();
    settings.setBool("USER_AGREEMENT", true);
    settings.setString("PUSH2", agreed[CHECK_NIGHT] ? "ON" : "OFF");
    settings.setBool("PUSH2_UNSENT", true);  // until the next login
    agreementPopup.hidePopup(0, true);
}
