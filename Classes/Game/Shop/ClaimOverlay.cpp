/*
 * Draws the shared pieces of a claim list and runs the popups after a claim. The drawing helpers
 * place their parts by objects of the window's animation, relative to the row they are given.
 * After a claim, subState says which popup drawAbove has to draw, and each popup's close action
 * calls showNextPopup, until nothing is left to show and the list is back.
 */
#include "Classes/Game/Shop/ClaimOverlay.h"

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

namespace {

// "mode".
enum WindowArt { ROW_WINDOW = 53, OBJECT_TITLE = 0, OBJECT_DESC = 1, OBJECT_ICON = 3, OBJECT_ANCHOR = 0 };

constexpr int objectAmount = 1;  // of COMMON_ROW_AMOUNT

constexpr Vec2 firstReward{-120, -5};  // from the anchor, x aniScale

}  // namespace

ClaimOverlay::ClaimOverlay() : ListOverlay(ROW_WINDOW) {}

void ClaimOverlay::doButtonTap(int newTab) {
    // A tap on the open tab does nothing, so the list keeps its scroll position.
    if (newTab != tab) setScroll(newTab);
}

// ---- Parts of the window ----

void ClaimOverlay::drawTab(int index, int frame, int currentFrame, bool badge) {
    const int shown = index == tab ? currentFrame : frame;
    drawKey(shown, shown, [this, index] { doButtonTap(index); }, badge);
}

void ClaimOverlay::drawReceiveAllKey() {
    drawKey(FRAME_RECEIVE_ALL, FRAME_RECEIVE_ALL, [this] { doButtonReceiveAll(); });
}

void ClaimOverlay::drawTexts(Vec2 row, const std::string& title, const std::string& description) {
    // The rows share one frame and its two text objects, so the texts must be set anew before each
    // row is drawn.
    graphics->setObjStr(mainAni, art, FRAME_TEXTS, OBJECT_TITLE, title);
    graphics->setObjStr(mainAni, art, FRAME_TEXTS, OBJECT_DESC, description);
    graphics->drawAniOneFrame(mainAni, row, art, FRAME_TEXTS, nullptr);
}

void ClaimOverlay::drawIcon(Vec2 row, Icon icon, float size) {
    // Found before the icon's own size is set, so that this size can't shift the place.
    const Vec2 pos = graphics->getObjPos(mainAni, art, FRAME_ROW, OBJECT_ICON, &row);
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size * popupScale);
    graphics->drawAniOneFrame(GameManager::Instance()->mainAni, pos, COMMON_ROW_CLAIMS, icon, nullptr);
}

// From right to left.
void ClaimOverlay::drawRewards(Vec2 row, const std::vector<Reward>& rewards, const RewardLayout& layout) {
    KSAnimationInfo* const common = GameManager::Instance()->mainAni;
    // Fixed before the loop, so that the size set for an amount can't change the distance between
    // rewards.
    const float scale = graphics->aniScale * popupScale;
    Vec2 pos = graphics->getObjPos(mainAni, art, FRAME_RECEIVED, OBJECT_ANCHOR, &row) + firstReward * scale;
    for (const Reward& reward : rewards) {
        LobbyManager::Instance()->drawItemIcon(pos, reward.code, layout.iconSize, true);

        // Made anew for each reward, so that it ends before the next icon is drawn.
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(layout.amountSize * popupScale);
        graphics->setObjStr(common, COMMON_ROW_AMOUNT, 0, objectAmount, KSUtil::shortNumber(reward.amount));
        graphics->drawAniOneFrame(common, pos, COMMON_ROW_AMOUNT, 0, nullptr);
        // With a scale of 1 and a step of 70, the rewards stand at -120, -190 and -260 from the
        // anchor.
        pos.x -= layout.step * scale;
    }
}

void ClaimOverlay::drawClaimKey(Vec2 row, std::function<void()> claim) {
    graphics->drawButton(
        mainAni, art, FRAME_CLAIM, FRAME_CLAIM, row, [claim = std::move(claim)](int) { claim(); }, isActive(),
        &scroll);
}

// ---- After a claim ----

void ClaimOverlay::showRewards() {
    LobbyManager* const lobby = LobbyManager::Instance();
    subState = STATE_REWARDS;
    lobby->setRewardCanvas();
    lobby->rewardCloseAction = [this] { showNextPopup(); };
}

void ClaimOverlay::showNextPopup() {
    LobbyManager* const lobby = LobbyManager::Instance();
    if (account->levelUp || account->gradeUp) {
        // Both are cleared together, as one popup serves both, and before it opens: otherwise its
        // close action would come here and open it again.
        account->levelUp = account->gradeUp = false;
        subState = STATE_LEVEL_UP;
        lobby->popupCanvas.openPopup();
        lobby->levelUpCloseAction = [this] { showNextPopup(); };
    } else if (!account->openContents.empty()) {
        // The list isn't emptied here. It has to be empty by the time the last close action runs,
        // or this popup comes again.
        subState = STATE_CONTENTS;
        lobby->popupCanvas.openPopup();
        lobby->openContentsCloseAction = [this] { showNextPopup(); };
    } else {
        // Reached only at the end of the chain. After a claim with a new level and new contents,
        // the states are 1, 2, 3 and then 0.
        subState = STATE_LIST;
        account->checkUpgrade();
    }
}

void ClaimOverlay::drawAbove() {
    LobbyManager* const lobby = LobbyManager::Instance();
    switch (subState) {
        case STATE_REWARDS: return lobby->drawRewadCanvas();
        case STATE_LEVEL_UP: return lobby->drawAccountLevelup(false);
        case STATE_CONTENTS: return lobby->drawAccountOpenContents(false);
    }
}
