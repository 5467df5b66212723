// Popups about what is left of the day's allowances, and a tip.

#include <algorithm>
#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

// Of "mode".
enum CountArt {
    ROW_COUNT = 52,
    FRAME_PANEL = 0,
    FRAME_CLOSE = 1,
    FRAME_CLOSE_PRESSED = 2,

    FRAME_TEXTS = 6,
    OBJECT_TITLE = 1,
    OBJECT_MESSAGE = 2,
    OBJECT_COUNT_LABEL = 4,
    OBJECT_COUNT = 5,
    OBJECT_REFILL = 6,

    FRAME_BUY = 7,
    OBJECT_CAPTION = 3,
    FRAME_PRICE = 9,
    OBJECT_PRICE = 2,
};

// Of "popup".
enum TipArt { ROW_TOUCH = 5, FRAME_ANYWHERE = 1, ROW_TIP = 6 };

enum Text {
    TEXT_RESET_TITLE = 306,
    TEXT_RESET_OFFER = 307,
    TEXT_LEFT_TODAY = 308,
    TEXT_NO_RESET_LEFT = 309,
    TEXT_RESET = 310,
    TEXT_FINISH_TITLE = 321,
    TEXT_NO_FINISH_LEFT = 322,
    TEXT_REFILL = 326,
};

// Allowance less the resets already used on the current stage, so 3 allowed and 1 used leave 2. It
// can fall below 0; drawCount shows that as 0 and the button refuses it.
int resetsLeft() {
    return account().get(ACCOUNT_STAGE_RESETS) - account().getNowSubChapter()->get(STAGE_RESETS);
}

// A moment already past is shown as zero time, not as a negative one.
std::string refillText() {
    const int64_t seconds = std::max<int64_t>(account().getRemainTime(TIMER_DAILY_CHARGES), 0);
    return KSGraphics::Instance()->getStrData(TEXT_REFILL) + "(" +
           KSUtil::TimeToString(seconds, false, true) + ")";
}

// A free function, so that the close button and the back button can share it. The button number is
// of no use here.
void hide(int /*button*/) { LobbyManager::Instance()->doButtonHideInfo(); }

// What one popup shows. left may be negative, and a refill of one blank hides the time until the
// refill.
struct Count {
    Text title;
    std::string message;
    int left;
    int allowed;
    std::string refill;
};

// Over the panel, with the ways to close it.
void drawCount(KSAnimationInfo* ani, const Count& count) {
    KSGraphics& graphics = *KSGraphics::Instance();
    // Every text goes into the one frame FRAME_TEXTS, so all of them must be set before that frame
    // is drawn below.
    const auto setText = [&](int object, const std::string& text) {
        graphics.setObjStr(ani, ROW_COUNT, FRAME_TEXTS, object, text);
    };
    setText(OBJECT_TITLE, graphics.getStrData(count.title));
    setText(OBJECT_MESSAGE, count.message);
    setText(OBJECT_COUNT_LABEL, graphics.getStrData(TEXT_LEFT_TODAY));
    // With 3 allowed, a left of 2 reads "2/3" and a left of -1 reads "0/3".
    setText(OBJECT_COUNT, std::to_string(std::max(count.left, 0)) + "/" + std::to_string(count.allowed));
    setText(OBJECT_REFILL, count.refill);
    graphics.drawAniOneFrameCenter(ani, ROW_COUNT, FRAME_TEXTS, nullptr);

    graphics.drawButton(ani, ROW_COUNT, FRAME_CLOSE, FRAME_CLOSE_PRESSED, graphics.screenCentre, hide);
    graphics.setBackButtonAction(hide);
}

}  // namespace

// ---- Today's plays of the current stage, bought back ----

void LobbyManager::doShowResetStagePlayCount() {
    popupCanvas.openPopup();
    openOverlay(LOBBY_PLAY_COUNT_RESET);
}

void LobbyManager::drawResetStagePlayCount() {
    // Painted before the guard and startPopup, so that the popup lies over it and what startPopup
    // sets for drawing does not reach it.
    paintScreenBeneath();
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();

    KSAnimationInfo* const ani = graphics->findAnimation("mode");
    graphics->drawAniOneFrameCenter(ani, ROW_COUNT, FRAME_PANEL, nullptr);
    // Begins as the refusal, with the time of the refill. The offer replaces both texts while
    // resets are left.
    Count count{TEXT_RESET_TITLE, graphics->getStrData(TEXT_NO_RESET_LEFT), resetsLeft(),
                account().get(ACCOUNT_STAGE_RESETS), refillText()};
    if (count.left > 0) {
        count.message = formatText(graphics->getStrData(TEXT_RESET_OFFER), {playCountResetPrice});
        count.refill = " ";
        drawResetOffer(ani);
    }
    drawCount(ani, count);
    // Asked after all drawing, so the popup is still complete in the frame in which it closes.
    if (popupCanvas.getPopupScale()) closeOverlay();
}

// Drawn after the panel and before the texts of drawCount. The button has no pressed look of its
// own: the same frame serves for both states.
void LobbyManager::drawResetOffer(KSAnimationInfo* ani) {
    graphics->setObjStr(ani, ROW_COUNT, FRAME_PRICE, OBJECT_PRICE, "X" + std::to_string(playCountResetPrice));
    graphics->drawAniOneFrameCenter(ani, ROW_COUNT, FRAME_PRICE, nullptr);
    graphics->setObjStr(ani, ROW_COUNT, FRAME_BUY, OBJECT_CAPTION, graphics->getStrData(TEXT_RESET));
    graphics->drawButton(ani, ROW_COUNT, FRAME_BUY, FRAME_BUY, graphics->screenCentre,
                         [this](int) { doButtonResetStagePlayCount(); });
}

// The reply brings what is left of the jewels.
void LobbyManager::doButtonResetStagePlayCount() {
    // With no plays to give back there is nothing to buy, so the popup closes without touching the
    // jewels.
    if (account().getNowSubChapter()->get(STAGE_PLAYS) == 0) return doButtonHideInfo();  // since midnight
    // The order matters: addJewel is not called when no reset is left. If it returns false, no
    // request is sent and the popup stays open.
    if (resetsLeft() <= 0 || !account().addJewel(-playCountResetPrice, true)) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendStageClearResetRequest(account().get(ACCOUNT_CHAPTER),
                                        account().getNowChapter()->currentStage);
    // The plays are cleared by this action and not at the press, so the count stays as it was
    // until the reply.
    network->setPostAction([this] { doNetResetStagePlayCountOK(); });
}

// Clears the plays of the current stage in the local account, so that the lobby shows them at
// once, and closes the popup.
void LobbyManager::doNetResetStagePlayCountOK() {
    account().getNowSubChapter()->set(STAGE_PLAYS, 0);
    doButtonHideInfo();
}

// ---- Work that can be finished at once today ----

void LobbyManager::doShowResetFinishCount() {
    popupCanvas.openPopup();
    openOverlay(LOBBY_FINISH_COUNT);
}

// Built like the popup for the resets, but without an offer, so the time of the refill is shown in
// every case.
void LobbyManager::drawResetFinishCount() {
    paintScreenBeneath();
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();

    KSAnimationInfo* const ani = graphics->findAnimation("mode");
    const int allowed = account().get(ACCOUNT_FINISH_MAX);
    graphics->drawAniOneFrameCenter(ani, ROW_COUNT, FRAME_PANEL, nullptr);
    // With 5 allowed and 5 used the count reads "0/5".
    drawCount(ani, {TEXT_FINISH_TITLE, graphics->getStrData(TEXT_NO_FINISH_LEFT),
                    allowed - account().get(ACCOUNT_FINISH_USED), allowed, refillText()});
    if (popupCanvas.getPopupScale()) closeOverlay();
}

// ---- A tip ----

void LobbyManager::doShowTip(int tip) {
    // The art of an earlier tip goes first, since the next line overwrites the only pointer to it
    // kept here.
    graphics->freeAniData(tipAni, false);
    // The number is part of the name of the set: tip 3 loads "tip3".
    tipAni = loadSet("tip" + std::to_string(tip));
    popupCanvas.openPopup();
    openOverlay(LOBBY_TIP);
}

void LobbyManager::drawShowTip() {
    paintScreenBeneath();
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();

    KSAnimationInfo* const ani = PopupManager::Instance()->mainAni;
    // Drawn before the tip, which then lies over it. The back button closes the tip in the same
    // way.
    graphics->drawButton(ani, ROW_TOUCH, FRAME_ANYWHERE, FRAME_ANYWHERE, graphics->screenCentre, hide);
    graphics->setBackButtonAction(hide);
    graphics->drawAniOneFrameCenter(ani, ROW_TIP, 0, nullptr);
    graphics->drawAniOneFrameCenter(tipAni, 0, 0, nullptr);
    if (!popupCanvas.getPopupScale()) return;

    closeOverlay();
    // The art is needed in every frame until the popup has closed, so it is freed only here.
    // Leaving null behind keeps doShowTip from freeing the same set again.
    graphics->freeAniData(std::exchange(tipAni, nullptr), false);
}
