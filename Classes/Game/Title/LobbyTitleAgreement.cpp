#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Settings.h"

namespace {

// The "login" animation.
enum AgreementArt {
    ROW_AGREEMENT = 0,
    ROW_TERMS = 2,
    FRAME_PAGE = 0,
    FRAME_FIRST_CHECK = 1,  // two for each: without and with its tick
    FRAME_FIRST_VIEW = 9,
    FRAME_CONFIRM = 11,
    FRAME_CLOSE_TERMS = 1,
    OBJECT_TERMS_TITLE = 3,
};

enum Check { CHECK_TERMS = 0, CHECK_PRIVACY = 1, CHECK_NIGHT = 2, CHECK_ALL = 3 };

// Where the pages that can be read stand, and their titles.
struct TermsPage {
    const char* setting;
    const char* address;
    int title;
};
constexpr TermsPage termsPages[] = {
    {"TERMS_PAGE", "https://harrowline2.example/terms", 851},
    {"PRIVACY_PAGE", "https://harrowline2.example/privacy", 852},
};

}  // namespace

void LobbyTitle::openAgreement() {
    setState(TITLE_AGREEMENT);
    agreed = {};
    isTermsOpen = false;
    agreementPopup.resetUiCanvas();
    agreementPopup.showPopup(0);
}

void LobbyTitle::drawAgreement() {
    agreementPopup.drawFade();
    graphics->setAniSize(agreementPopup.popupScale);
    graphics->setAlphaF(agreementPopup.popupScale);
    graphics->drawAniOneFrameCenter(loginAni, ROW_AGREEMENT, FRAME_PAGE, nullptr);
    drawAgreementButtons();
    graphics->setAniSize(1);
    graphics->setAlphaF(1);

    if (isTermsOpen) drawTerms();
    if (agreementPopup.getPopupScale()) enterRoad();
}

void LobbyTitle::drawAgreementButtons() {
    const auto drawButton = [this](int frame, ButtonAction action) {
        graphics->drawButton(loginAni, ROW_AGREEMENT, frame, frame, graphics->screenCentre, !isTermsOpen,
                             std::move(action));
    };
    for (int check = CHECK_TERMS; check <= CHECK_ALL; ++check)
        drawButton(FRAME_FIRST_CHECK + 2 * check + agreed[check],
                   [this, check](int) { doButtoneAgreeCheck(check); });
    for (int page = 0; page < static_cast<int>(std::size(termsPages)); ++page)
        drawButton(FRAME_FIRST_VIEW + page, [this, page](int) { doShowAgreeContents(page); });
    if (agreed[CHECK_TERMS] && agreed[CHECK_PRIVACY])
        drawButton(FRAME_CONFIRM, [this](int) { doButtonAgreeConfirm(); });
}

void LobbyTitle::doButtoneAgreeCheck(int check) {
    agreed[check] = !agreed[check];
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

// ---- The pages that can be read ----

void LobbyTitle::doShowAgreeContents(int page) {
    const TermsPage& terms = termsPages[page];
    LobbyManager::Instance()->WebViewOpen(
        platform::Settings::Instance().getString(terms.setting, terms.address),
        graphics->getAreaW(loginAni, ROW_TERMS, 0, 0), graphics->getAreaH(loginAni, ROW_TERMS, 0, 0));
    graphics->setObjStrAllFrame(loginAni, ROW_TERMS, OBJECT_TERMS_TITLE, graphics->getStrData(terms.title));
    isTermsOpen = true;
    termsPopup.resetUiCanvas();
    termsPopup.showPopup(0);
}

void LobbyTitle::drawTerms() {
    termsPopup.drawFade();
    graphics->setAniSize(termsPopup.popupScale);
    graphics->setAlphaF(termsPopup.popupScale);
    graphics->drawAniOneFrameCenter(loginAni, ROW_TERMS, FRAME_PAGE, nullptr);
    graphics->drawButton(loginAni, ROW_TERMS, FRAME_CLOSE_TERMS, FRAME_CLOSE_TERMS, graphics->screenCentre,
                         true, [this](int) { doButtonAgreeContentsHide(); });
    graphics->setAniSize(1);
    graphics->setAlphaF(1);
    if (termsPopup.getPopupScale()) isTermsOpen = false;
}

void LobbyTitle::doButtonAgreeContentsHide() {
    LobbyManager::Instance()->WebViewClose();
    termsPopup.hidePopup(0, true);
}
