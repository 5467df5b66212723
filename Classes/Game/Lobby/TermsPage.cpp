/*
 * Shows a page of legal text in a web view, framed by a popup. open loads the art, sizes the web
 * view by the frame's first object and starts the popup; draw then has to run each frame. Closing
 * takes two steps: the button or back key closes the web view and starts hiding the popup, and a
 * later draw drops the art and reports the end.
 */
#include "Classes/Game/Lobby/TermsPage.h"

#include <string>
#include <utility>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Files.h"
#include "platform/services/Settings.h"

namespace {

constexpr const char* artName = "login";
enum TermsArt { ROW_TERMS = 2, FRAME_PAGE = 0, FRAME_CLOSE = 1, OBJECT_TITLE = 3 };

constexpr int textFirstTitle = 851;

std::string addressOf(eTermsPage page) {
    const platform::Settings& settings = platform::Settings::Instance();
    return page == TERMS_OF_USE ? settings.getString("TERMS_PAGE", "https://harrowline2.example/terms")
                                : settings.getString("PRIVACY_PAGE", "https://harrowline2.example/privacy");
}

}  // namespace

void TermsPage::open(eTermsPage newPage) {
    KSGraphics& graphics = *popup.graphics;
    // This has to be asked before loadAniData, after which the art is found in any case. Art that
    // was there already belongs to another screen and is not freed here.
    if (!graphics.findAnimation(artName)) ownsArt = true;
    const KSAnimationInfo* const art = graphics.loadAniData(artName, graphics.aniScale, true, false, true);
    const float width = graphics.getAreaW(art, ROW_TERMS, FRAME_PAGE, 0);
    const float height = graphics.getAreaH(art, ROW_TERMS, FRAME_PAGE, 0);

    page = newPage;
    LobbyManager& lobby = *LobbyManager::Instance();
    if (page == TERMS_WITHDRAWAL) {
        lobby.WebViewFileOpen(platform::Files::packagePath("res/Data/withdrawal.html"), width, height);
    } else {
        lobby.WebViewOpen(addressOf(page), width, height);
    }
    shown = true;
    popup.openPopup();
}

void TermsPage::doButtonHideTerms() {
    LobbyManager::Instance()->WebViewClose();
    popup.hidePopup(0, true);
}

bool TermsPage::draw() {
    if (!shown) return false;

    KSGraphics& graphics = *popup.graphics;
    KSAnimationInfo* const art = graphics.findAnimation(artName);
    const KSDrawGuard guard(graphics);
    const auto closeIt = [this](int) { doButtonHideTerms(); };
    popup.startPopup();
    // The titles lie in the order of eTermsPage, so TERMS_WITHDRAWAL reads text 853.
    graphics.setObjStr(art, ROW_TERMS, FRAME_PAGE, OBJECT_TITLE, graphics.getStrData(textFirstTitle + page));
    graphics.drawAniOneFrameCenter(art, ROW_TERMS, FRAME_PAGE, nullptr);
    graphics.drawButton(art, ROW_TERMS, FRAME_CLOSE, FRAME_CLOSE, graphics.screenCentre, closeIt,
                        popup.popupShown);
    graphics.setBackButtonAction(closeIt, popup.popupShown);
    if (!popup.getPopupScale()) return false;

    // From here on draw returns at its first line, so the closing is reported just once.
    shown = false;
    if (std::exchange(ownsArt, false)) graphics.freeAniData(art, false);
    return true;
}
