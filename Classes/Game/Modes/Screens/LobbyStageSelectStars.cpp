/*
 * Draws a chapter's star gauge with a mark at the threshold of each reward, and the popup that
 * shows and claims one reward. The fill eases towards the earned share of the chapter's stars, and
 * the marks stand on the same scale. A tap on a mark stores its number in shownReward, from which
 * the popup takes its title, items and key. A claim waits for the server's reply: doNetGetRewardOK
 * then records the reward as taken and hides the popup with the reward canvas as its successor.
 */
#include <cmath>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

// The gauge of the chapter's stars, and the popup of each of its three rewards.

namespace {

// "worldmap".
enum StarArt {
    ROW_GAUGE = 14,
    FRAME_GAUGE = 2,
    FRAME_NORMAL_FILL = 3,
    FRAME_ELITE_FILL = 4,
    AREA_FILL = 3,
    FRAME_MARK_STARS = 6,
    FRAME_NORMAL_MARKS = 7,  // one for each state of a reward
    // Three frames after the normal marks, which leaves exactly one for each of the three states.
    // The state's value is added to the base frame, so the order of RewardState has to match the
    // art.
    FRAME_ELITE_MARKS = 10,
    ROW_SPARKLE = 37,

    ROW_POPUP = 12,
    FRAME_WINDOW = 0,
    OBJECT_TITLE = 10,
    FRAME_TAKE = 2,
    FRAME_CLOSE = 4,
    FRAME_ITEM = 6,
    FRAME_NOT_REACHED = 9,
    FRAME_TAKEN = 10,
    FRAME_TAKEN_STAMP = 11,
};

// Of COMMON_ROW_AMOUNT.
enum AmountArt { FRAME_TEXTS = 1, OBJECT_AMOUNT = 1, OBJECT_NAME = 2 };

constexpr int noPopup = -1;
constexpr float fillSpeed = 5;  // parts of the way, a second
constexpr float itemSize = 0.9f;

// Lengths of the layout, x aniScale.
constexpr float itemWidth = 230;
constexpr float itemRise = 30;

// Of the gauge's width. A chapter without stages has an empty gauge.
float shareOf(int stars, const ChapterInfo& chapter) {
    // The cast avoids integer division: 18 stars of 60 give 0.3, not 0.
    const int most = chapter.get(CHAPTER_MAX_STARS);
    return most > 0 ? static_cast<float>(stars) / most : 0;
}

// The thresholds are consecutive fields, so reward 2 reads the field two after
// CHAPTER_REWARD_STARS.
int starsFor(int reward, const ChapterInfo& chapter) { return chapter.get(CHAPTER_REWARD_STARS + reward); }

}  // namespace

// The stars are compared first, so the account's record of received rewards matters only once the
// threshold is met.
LobbyStageSelect::RewardState LobbyStageSelect::rewardState(int reward) const {
    if (chapter().get(CHAPTER_STARS) < starsFor(reward, chapter())) return REWARD_NOT_REACHED;
    return account->IsRecvChapterStarReward(chapterIndex(), reward) ? REWARD_TAKEN : REWARD_WAITS;
}

// ---- The gauge ----

void LobbyStageSelect::drawStarGauge(bool active) {
    const Vec2 corner{0, graphics->screenHeight};
    graphics->drawAniOneFrame(mainAni, corner, ROW_GAUGE, FRAME_GAUGE, nullptr);
    // The normal fill gives the area in elite mode too, so both modes share one scale. Without the
    // area neither the fill nor the marks are drawn.
    const _HitRectF* const area = graphics->getHitRectByIdx(mainAni, ROW_GAUGE, FRAME_NORMAL_FILL, AREA_FILL);
    if (!area) return;

    const Rect gauge{corner.x + area->x, corner.y + area->y, area->width, area->height};
    const float earned = gauge.width * shareOf(chapter().get(CHAPTER_STARS), chapter());
    // Moves by a part of the remaining gap: with 200 to go and a frame of 0.02 s, the step is 200
    // * 5 * 0.02 = 20. The steps shrink near the goal.
    gaugeFill += (earned - gaugeFill) * fillSpeed * graphics->frameTime;
    graphics->setClip(gauge.x, gauge.y, gaugeFill, gauge.height, false);
    graphics->drawAniOneFrame(mainAni, corner, ROW_GAUGE,
                              account->eliteMode ? FRAME_ELITE_FILL : FRAME_NORMAL_FILL, nullptr);
    // The clip has to end before the marks, or those beyond the fill would be cut off.
    graphics->reSetClip();

    for (int reward = 0; reward < ChapterInfo::starRewards; ++reward) drawGaugeMark(reward, gauge, active);
}

void LobbyStageSelect::drawGaugeMark(int reward, const Rect& gauge, bool active) {
    const int stars = starsFor(reward, chapter());
    const float distance = gauge.width * shareOf(stars, chapter());
    const Vec2 pos{gauge.x + distance, graphics->screenHeight};
    const RewardState reached = rewardState(reward);

    Sparkle& sparkle = sparkles[reward];
    // The sparkle waits until the fill arrives. Since the easing slows down near its goal, one
    // unit of slack is allowed: a mark at 120 starts once gaugeFill rounds to 119. Once drawAni
    // returns true, played stops further draws.
    if (reached == REWARD_WAITS && !sparkle.played && std::round(gaugeFill) >= distance - 1)
        sparkle.played = graphics->drawAni(mainAni, pos, ROW_SPARKLE, &sparkle.ticker);

    // A mark can be tapped in whatever state its reward is; drawRewardKey decides what the popup
    // then offers. The callback copies the reward's number, because it outlives this call.
    const int frame = (account->eliteMode ? FRAME_ELITE_MARKS : FRAME_NORMAL_MARKS) + int{reached};
    graphics->drawButton(
        mainAni, ROW_GAUGE, frame, frame, pos, [this, reward](int) { doButtonGauge(reward); }, active);
    // The marks share this one frame, so its text must be set again right before each draw.
    graphics->setObjStr(mainAni, ROW_GAUGE, FRAME_MARK_STARS, 0, "x" + std::to_string(stars));
    graphics->drawAniOneFrame(mainAni, pos, ROW_GAUGE, FRAME_MARK_STARS, nullptr);
}

// ---- The popup ----

void LobbyStageSelect::doButtonGauge(int reward) {
    subState = STAGES_STAR_REWARD;
    rewardPopup.openPopup();
    shownReward = reward;
}

// Starts the closing only. The substate stays until drawRewardPopup sees that the popup has
// finished, so it is still drawn meanwhile.
void LobbyStageSelect::doButtonHideRewardPopup() { rewardPopup.hidePopup(noPopup, true); }

void LobbyStageSelect::drawRewardPopup(bool active) {
    const KSDrawGuard guard(*graphics);
    const float size = rewardPopup.popupScale;
    const Vec2 centre = graphics->screenCentre;
    // Keys react only while popupShown is set, whatever the caller asks for.
    active = active && rewardPopup.popupShown;
    rewardPopup.startPopup();

    graphics->setObjStr(mainAni, ROW_POPUP, FRAME_WINDOW, OBJECT_TITLE,
                        "x " + std::to_string(starsFor(shownReward, chapter())));
    graphics->drawAniOneFrame(mainAni, centre, ROW_POPUP, FRAME_WINDOW, nullptr);
    const auto close = [this](int) { doButtonHideRewardPopup(); };
    graphics->drawButton(mainAni, ROW_POPUP, FRAME_CLOSE, FRAME_CLOSE, centre, close, active);
    graphics->setBackButtonAction(close, active);

    const std::vector<Reward>& items = chapter().rewards[shownReward];
    const float width = itemWidth * graphics->aniScale * size;
    // Centres the row: three items of width 230 start 230 to the left and stand at -230, 0 and
    // 230. The signed size keeps an empty list from wrapping around; nothing is drawn for it.
    Vec2 pos = centre - Vec2{(std::ssize(items) - 1) * width / 2, itemRise * graphics->aniScale};
    for (const Reward& item : items) {
        drawRewardItem(item, pos);
        pos.x += width;
    }
    drawRewardKey(active);

    // After a claim nextPopup is STAGES_REWARDS and the canvas follows; after a plain close it is
    // noPopup and the stage list is idle again.
    if (rewardPopup.getPopupScale())
        subState = rewardPopup.nextPopup == STAGES_REWARDS ? STAGES_REWARDS : STAGES_IDLE;
}

void LobbyStageSelect::drawRewardItem(const Reward& item, Vec2 pos) {
    // The amount and the name belong to the common art, while the item's frame comes from this
    // screen's own.
    KSAnimationInfo* const commonAni = GameManager::Instance()->mainAni;
    LobbyManager::Instance()->drawItemIcon(pos, item.code, itemSize, true);
    graphics->setObjStr(commonAni, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_AMOUNT,
                        KSUtil::shortNumber(item.amount));
    graphics->setObjStr(commonAni, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_NAME,
                        LobbyManager::getItemName(item.code));
    graphics->drawAniOneFrame(commonAni, pos, COMMON_ROW_AMOUNT, FRAME_TEXTS, nullptr);
    graphics->drawAniOneFrame(mainAni, pos, ROW_POPUP, FRAME_ITEM, nullptr);
}

void LobbyStageSelect::drawRewardKey(bool active) {
    const auto draw = [this](int frame) {
        graphics->drawAniOneFrameCenter(mainAni, ROW_POPUP, frame, nullptr);
    };
    // The state is worked out anew in each draw, so the key gives way to the stamp as soon as
    // doNetGetRewardOK has recorded the reward.
    switch (rewardState(shownReward)) {
        case REWARD_NOT_REACHED: return draw(FRAME_NOT_REACHED);
        case REWARD_TAKEN: draw(FRAME_TAKEN); return draw(FRAME_TAKEN_STAMP);
        case REWARD_WAITS:
            graphics->drawButton(
                mainAni, ROW_POPUP, FRAME_TAKE, FRAME_TAKE, graphics->screenCentre,
                [this](int) { doButtonGetReward(shownReward); }, active);
    }
}

void LobbyStageSelect::doButtonGetReward(int reward) {
    NetworkManager* const network = NetworkManager::Instance();
    // Kept for doNetGetRewardOK, which takes no arguments and marks this reward as taken.
    shownReward = reward;
    network->SendRecvChapterStarRewardRequest(chapterIndex(), reward);
    network->setPostAction(LobbyManager::actionOf(&LobbyStageSelect::doNetGetRewardOK));
}

void LobbyStageSelect::doNetGetRewardOK() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // The local record is updated by hand, so that the mark and the key change without another
    // request for the chapter.
    account->setChapterStarReward(chapterIndex(), shownReward, true);
    lobby->setRewardCanvas();
    lobby->rewardCloseAction = [this] { doButtonGoMainScene(); };
    rewardPopup.hidePopup(STAGES_REWARDS, true);
}

void LobbyStageSelect::drawRewardGetPopup() {
    // Inactive, so that taps meant for the canvas above don't reach the popup's keys.
    drawRewardPopup(false);
    LobbyManager::Instance()->drawRewadCanvas();
}
