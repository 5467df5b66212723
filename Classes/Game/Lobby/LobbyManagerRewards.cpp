/*
 * Shows what the player has won, three to a page, in a popup or in the window of a sweep. Both
 * work on rewardQueue and rewardCanvas, whose subState goes from opening to shown, with a detour
 * to summonStep when a unit joins. stateTimer decides which slots are visible yet.
 * doButtonNextProcReward moves things on: it reveals the rest of the page, opens units completed
 * by it, turns the page and closes the popup at the end. addReward fills the queue for display;
 * doGiveReward changes the account.
 */
#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/Campaign.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

// Of extra items.
constexpr int itemTypeColumn = 4;
enum ItemType { ITEM_SPECIAL = 2, ITEM_PLAIN = 3 };  // the one shines, the other doesn't fly in

// The popup's tickers are laid out for this: bursts take 1 to 3, slots 4 to 6, glows 7 to 9, and a
// sweep goes on at 10. A larger page would make them overlap.
constexpr int pageSize = 3;

enum RewardStep { REWARDS_OPENING = 0, REWARDS_SHOWN = 1 };

// Of the popup, each the first of as many as there are slots but for the window's.
enum RewardTicker { TICKER_BURSTS = 1, TICKER_SLOTS = 4, TICKER_GLOWS = 7, TICKER_WINDOW = 19 };

// Of COMMON_ROW_AMOUNT.
enum AmountArt {
    FRAME_TEXTS = 1,  // and the box of most rewards
    FRAME_SPECIAL = 2,
    FRAME_BONUS = 3,
    OBJECT_BOX = 0,
    OBJECT_AMOUNT = 1,
    OBJECT_NAME = 2,
    OBJECT_NAME_LINE = 4,
};

// A sweep has a window of its own, in "common_mainmenu".
enum SweepArt {
    ROW_SWEEPING = 18,
    ROW_SWEEP = 19,
    FRAME_SWEEP_PANEL = 0,
    FRAME_SWEEP_STAGE = 2,
    OBJECT_SWEEP_STAGE = 2,
    FRAME_SWEEP_BUTTON = 4,
    FRAME_SWEEP_PRESSED = 5,
};
enum SweepTicker { TICKER_SWEEPING = 10, TICKER_SWEEP_PANEL = 11 };

// Lengths of the layout, x aniScale.
constexpr float slotWidth = 240;
constexpr float slotRise = 20;
constexpr float nameWidth = 200;
constexpr float sweepSlotWidth = 160;
constexpr float sweepSlotDrop = 100;

constexpr float secondsOfSweeping = 2;
constexpr float secondsBetweenSlots = 0.2f;
constexpr float secondsToReveal = 0.32f;  // for each slot, its burst included
// Longer than the 0.96 seconds a full page takes to reveal, so that the press made by itself turns
// the page and doesn't just finish the reveal.
constexpr float secondsOfRepeat = 1;      // until battles that repeat turn the page
constexpr float landingSize = 1.02f;
constexpr float boxSize = 1.2f;

bool isItemOfType(int code, ItemType type) {
    return DesignTables::getDataKind(code) == KIND_EXTRA_ITEM &&
           DesignTables::getData(code, itemTypeColumn) == type;
}

// Moves the value towards 1 from either side. A scale of 3 at a speed of 0.25 becomes 2.5, then
// 2.125. The cap keeps a long frame from shooting past 1.
float eased(float value, float speed) { return value + (1 - value) * std::min(speed, 1.0f); }

}  // namespace

// ---- The queue ----

void LobbyManager::resetReward() {
    rewardQueue.clear();
    pendingSummonRecord = nullptr;
    elevenPull = false;
}

// The returned pointer belongs to the queue and is good until the queue is cleared or refilled.
// Growing the queue doesn't move the reward, as each is held by its own unique_ptr.
SubChapterReward* LobbyManager::addReward(int code, int amount, uint64_t uid) {
    auto reward = std::make_unique<SubChapterReward>();
    reward->code = code;
    reward->amount = amount;
    reward->uid = uid;
    const bool isExtraItem = DesignTables::getDataKind(code) == KIND_EXTRA_ITEM;
    // Starts three times as large and shrinks into its slot while it is drawn.
    if (isExtraItem && !isItemOfType(code, ITEM_PLAIN)) reward->scale = 3;
    return rewardQueue.emplace_back(std::move(reward)).get();
}

// Amount and uid count for extra items alone; a base unit is just marked as owned, and other kinds
// change nothing.
void LobbyManager::doGiveReward(int code, uint64_t uid, int amount) {
    UserDataManager* const account = UserDataManager::Instance();
    if (DesignTables::getDataKind(code) == KIND_EXTRA_ITEM) {
        account->addItem(code, amount, uid);
    } else if (DesignTables::getDataKind(code) == KIND_BASE_UNIT) {
        if (PlayerInfo* const unit = account->findUnit(code)) unit->set(PLAYER_OWNED, 1);
    }
}

// ---- The popup ----

void LobbyManager::setRewardCanvas() {
    rewardCanvas.openPopup();
    rewardCanvas.tickers[TICKER_WINDOW].reset(1);
    rewardPage = 0;
    // With each new popup the units may be asked for again.
    refusedUnits.clear();
}

void LobbyManager::drawRewadCanvas() {
    {
        const KSDrawGuard guard(*graphics);
        rewardCanvas.startPopup();
        graphics->setBackButtonAction([](int) {});  // or it would ask to quit until there is a button
        if (rewardCanvas.subState == REWARDS_SHOWN) {
            drawRewardPage();
            drawRewardButton();
        } else if (rewardCanvas.subState == summonStep) {
            if (drawSummon()) rewardCanvas.subState = REWARDS_SHOWN;
        } else if (drawAni(GameManager::Instance()->mainAni, graphics->screenCentre,
                           COMMON_ROW_REWARDS_OPENING, &rewardCanvas.tickers[TICKER_WINDOW])) {
            rewardCanvas.subState = REWARDS_SHOWN;
            rewardCanvas.tickers[TICKER_WINDOW].reset(-1);
            startRewardPage();
            // A touch begun during the opening must not press the button that now appears.
            graphics->resetTouchInfo();
        }
    }
    // Reached with the guard already gone, since the action run by finishRewards may open another
    // popup.
    if (rewardCanvas.getPopupScale()) finishRewards();
}

// Setting stateTimer to 0 hides the slots again, and the bursts are wound back to play for the new
// rewards.
void LobbyManager::startRewardPage() {
    for (const auto& reward : rewardQueue) reward->ticker.reset(-1);
    for (int slot = 0; slot < pageSize; ++slot) rewardCanvas.tickers[TICKER_BURSTS + slot].reset(1);
    rewardCanvas.stateTimer = 0;
    rewardSize = 1;
}

// A reply may fill the queue anew while the popup is open.
int LobbyManager::rewardsOnPage() const {
    // Seven rewards leave 7 - 6 = 1 for page 2, and page 3 would have -2, which becomes 0. The
    // cast comes before the subtraction, which in an unsigned type would wrap around.
    return std::clamp(static_cast<int>(rewardQueue.size()) - rewardPage * pageSize, 0, pageSize);
}

void LobbyManager::drawRewardPage() {
    const float scale = graphics->aniScale;
    graphics->setAniSize(rewardSize);
    drawAni(GameManager::Instance()->mainAni, graphics->screenCentre, COMMON_ROW_REWARDS_WINDOW,
            &rewardCanvas.tickers[TICKER_WINDOW]);
    rewardCanvas.stateTimer += graphics->frameTime;
    rewardSize = eased(rewardSize, graphics->frameTime * 20);

    const int count = rewardsOnPage();
    for (int slot = 0; slot < count; ++slot) {
        // Slots appear one by one, after 0.2, 0.4 and 0.6 seconds. Those behind a hidden one are
        // due later still, hence the break.
        if (rewardCanvas.stateTimer <= (slot + 1) * secondsBetweenSlots) break;
        // Centres the row whatever its length: three slots sit at -240, 0 and 240, two at -120 and
        // 120.
        const Vec2 shift{(slot - (count - 1) / 2.0f) * slotWidth * scale, -slotRise * scale};
        drawRewardSlot(graphics->screenCentre + shift, slot, *rewardQueue[rewardPage * pageSize + slot]);
    }
}

void LobbyManager::drawRewardSlot(Vec2 pos, int slot, SubChapterReward& reward) {
    KSAnimationInfo* const ani = GameManager::Instance()->mainAni;
    const bool isSpecial = isItemOfType(reward.code, ITEM_SPECIAL);
    reward.scale = eased(reward.scale, graphics->frameTime * 15);

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(rewardSize);
    drawAni(ani, pos, COMMON_ROW_REWARD_CARD, &rewardCanvas.tickers[TICKER_SLOTS + slot]);
    drawItemIcon(pos, reward.code, reward.scale, true);
    drawAni(ani, pos, COMMON_ROW_REWARD_GLOW, &rewardCanvas.tickers[TICKER_GLOWS + slot]);

    graphics->setAniSize(rewardSize * boxSize);
    if (reward.bonus) {
        graphics->drawAniOneFrame(ani, pos, COMMON_ROW_AMOUNT, FRAME_BONUS, nullptr);
    } else {
        graphics->drawAniOneObj(ani, pos, COMMON_ROW_AMOUNT, isSpecial ? FRAME_SPECIAL : FRAME_TEXTS,
                                OBJECT_BOX, nullptr);
    }
    graphics->drawAniOneObjStr(ani, pos, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_AMOUNT,
                               KSUtil::shortNumber(reward.amount), nullptr);
    graphics->drawAniOneObj(ani, pos, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_NAME_LINE, nullptr);

    // The art gives the place of the name; drawMovingString draws it, so that one wider than
    // nameWidth can scroll. marquee keeps how far it has come.
    const Vec2 name = graphics->getObjPos(ani, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_NAME, &pos);
    graphics->fntSetSize(rewardSize * 0.55f);
    graphics->setColor(getGradeColor(getItemGrade(reward.code)));
    graphics->drawMovingString(name.x, name.y, graphics->aniScale * nameWidth * rewardSize,
                               getItemName(reward.code), reward.marquee, ALIGN_CENTER);

    drawRewardEffects(pos, slot, reward);
}

void LobbyManager::drawRewardEffects(Vec2 pos, int slot, SubChapterReward& reward) {
    KSAnimationInfo* const ani = GameManager::Instance()->mainAni;
    if (isItemOfType(reward.code, ITEM_SPECIAL)) drawAni(ani, pos, COMMON_ROW_SHINE, &reward.ticker);
    KSTicker& burst = rewardCanvas.tickers[TICKER_BURSTS + slot];
    drawAni(ani, pos, COMMON_ROW_BURST, &burst);
    // One burst jolts the whole page, since the slots share rewardSize. The easing in
    // drawRewardPage or drawSweepBattle takes it back to 1.
    if (burst.main.frame == 1) rewardSize = landingSize;
}

void LobbyManager::drawRewardButton() {
    KSAnimationInfo* const ani = GameManager::Instance()->mainAni;
    // In a battle that repeats, the button is dead and the code below presses it instead.
    const bool turnsItself = GameCanvas::Instance()->isInBattle() && autoRepeat;
    const bool enabled = rewardCanvas.popupShown && !turnsItself;
    const auto next = [this](int) { doButtonNextProcReward(); };
    graphics->drawButton(ani, COMMON_ROW_REWARDS_BUTTON, 0, 1, graphics->screenCentre, next, enabled);
    graphics->setBackButtonAction(next, enabled);

    // Without this check the code would go on pressing while the request for a unit is under way
    // or a popup waits for an answer, and turn the page beneath it.
    const bool isBusy = NetworkManager::Instance()->busy || PopupManager::Instance()->isVisible();
    if (turnsItself && rewardCanvas.popupShown && !isBusy && rewardCanvas.stateTimer > secondsOfRepeat)
        doButtonNextProcReward();
}

// The action is taken out of its field before it runs, so one that it sets for the next rewards
// isn't wiped. The canvas is reset before that for the same reason.
void LobbyManager::finishRewards() {
    for (const auto& reward : rewardQueue) reward->ticker.reset(-1);
    rewardCanvas.resetUiCanvas();
    // It may open the next rewards.
    if (const auto action = std::exchange(rewardCloseAction, nullptr)) action();
}

void LobbyManager::doButtonNextProcReward() {
    const float revealed = rewardsOnPage() * secondsToReveal;
    // The first press completes the reveal by moving the timer on, to 0.96 for three slots; the
    // next one goes further.
    if (rewardCanvas.stateTimer < revealed) {
        rewardCanvas.stateTimer = revealed;
        return;
    }
    // One unit per press. After its summon the same page is back, and the next press looks for
    // another.
    if (PlayerInfo* const unit = findCompletedUnit(rewardPage * pageSize, rewardsOnPage()))
        return doButtonOpenUnitInChestReward(unit);

    if ((rewardPage + 1) * pageSize < std::ssize(rewardQueue)) {
        ++rewardPage;
        startRewardPage();
    } else if (PlayerInfo* const hero = std::exchange(pendingSummonRecord, nullptr)) {
        doNetOpenUnitInChestReward(hero, false);
    } else {
        rewardCanvas.setFade(FADE_UNDIM, 0, 5);
        rewardCanvas.hidePopup(0, true);
    }
}

// ---- A sweep ----

void LobbyManager::doShowSweepBattle() {
    openOverlay(LOBBY_SWEEP);
    setRewardCanvas();
    // Counts down here, and up from 0 once the result is shown.
    rewardCanvas.stateTimer = secondsOfSweeping;
    rewardSize = 1;
}

void LobbyManager::drawSweepBattle() {
    paintScreenBeneath();
    {
        const KSDrawGuard guard(*graphics);
        rewardSize = eased(rewardSize, graphics->frameTime * 30);
        rewardCanvas.startPopup(rewardSize);
        graphics->drawAniOneFrameCenter(mainMenuAni, ROW_SWEEP, FRAME_SWEEP_PANEL,
                                        &rewardCanvas.tickers[TICKER_SWEEP_PANEL]);
        if (rewardCanvas.subState == REWARDS_SHOWN) {
            drawSweepResult();
        } else if (rewardCanvas.subState == summonStep) {
            if (drawSummon()) rewardCanvas.subState = REWARDS_SHOWN;
        } else {
            drawSweeping();
        }
    }
    if (rewardCanvas.getPopupScale()) finishSweep();
}

void LobbyManager::drawSweeping() {
    drawAni(mainMenuAni, graphics->screenCentre, ROW_SWEEPING, &rewardCanvas.tickers[TICKER_SWEEPING]);
    rewardCanvas.stateTimer -= graphics->frameTime;
    if (rewardCanvas.stateTimer >= 0) return;

    rewardCanvas.subState = REWARDS_SHOWN;
    startRewardPage();
    // Has to follow startRewardPage, which sets it to 1.
    rewardSize = 0;  // the window opens anew
    graphics->resetTouchInfo();
}

void LobbyManager::drawSweepResult() {
    rewardCanvas.stateTimer += graphics->frameTime;
    const int count = rewardsOnPage();
    // Slower than in the popup: the slots come after 0.32, 0.64 and 0.96 seconds.
    for (int slot = 0; slot < count && rewardCanvas.stateTimer > (slot + 1) * secondsToReveal; ++slot) {
        const Vec2 shift{(slot - (count - 1) / 2.0f) * sweepSlotWidth, sweepSlotDrop};
        drawSweepSlot(graphics->screenCentre + shift * graphics->aniScale, slot,
                      *rewardQueue[rewardPage * pageSize + slot]);
    }
    drawResultAccountInfo();

    const ChapterInfo& chapter = *UserDataManager::Instance()->getNowChapter();
    graphics->setObjStr(mainMenuAni, ROW_SWEEP, FRAME_SWEEP_STAGE, OBJECT_SWEEP_STAGE,
                        Campaign::stageLabel(chapter.currentStage) + " " + chapter.name);
    graphics->drawAniOneFrameCenter(mainMenuAni, ROW_SWEEP, FRAME_SWEEP_STAGE, nullptr);
    const auto next = [this](int) { doButtonNextProcReward(); };
    graphics->drawButton(mainMenuAni, ROW_SWEEP, FRAME_SWEEP_BUTTON, FRAME_SWEEP_PRESSED,
                         graphics->screenCentre, next);
    graphics->setBackButtonAction(next, rewardCanvas.popupShown);
}

void LobbyManager::drawSweepSlot(Vec2 pos, int slot, SubChapterReward& reward) {
    KSAnimationInfo* const ani = GameManager::Instance()->mainAni;
    const KSDrawGuard guard(*graphics);
    reward.scale = eased(reward.scale, graphics->frameTime * 15);
    drawItemIcon(pos, reward.code, reward.scale, true);

    graphics->setAniSize(rewardSize);
    graphics->drawAniOneObj(ani, pos, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_BOX, nullptr);
    graphics->drawAniOneObjStr(ani, pos, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_AMOUNT,
                               KSUtil::shortNumber(reward.amount), nullptr);
    graphics->drawAniOneObjStr(ani, pos, COMMON_ROW_AMOUNT, FRAME_TEXTS, OBJECT_NAME,
                               getItemName(reward.code), nullptr);
    drawRewardEffects(pos, slot, reward);
}

// The screen beneath shows the queue as what the stage may give.
void LobbyManager::finishSweep() {
    UserDataManager& account = *UserDataManager::Instance();
    GameManager::Instance()->loadRewardData(account.get(ACCOUNT_CHAPTER),
                                            account.getNowChapter()->currentStage);
    rewardCanvas.resetTicker();
    closeOverlay();
    // The tutorial waits if there is progress of the account to show.
    if (!showAccountProgress()) startDueTutorial();
}

// ---- Units whose last piece is among the rewards ----

PlayerInfo* LobbyManager::findCompletedUnit(int firstReward, int count) const {
    // A unit counts when it isn't owned yet, the reward is the first item its levelUp asks for,
    // and that need is met. isEmpty is asked first, since front() needs an entry.
    const auto isCompletedBy = [this](const PlayerInfo& unit, int item) {
        if (unit.get(PLAYER_OWNED) || unit.levelUp.isEmpty()) return false;
        const UpgradeItem& pieces = unit.levelUp.items.front();
        return pieces.itemId == item && pieces.isMet() &&
               std::ranges::find(refusedUnits, unit.get(PLAYER_ID)) == refusedUnits.end();
    };
    UserDataManager& account = *UserDataManager::Instance();
    // The range must lie within the queue; doButtonNextProcReward takes it from rewardsOnPage.
    for (int reward = firstReward; reward < firstReward + count; ++reward) {
        const int item = rewardQueue[reward]->code;
        if (!account.findItem(item)) continue;  // money is never spent unasked
        for (const auto& unit : account.units)
            if (isCompletedBy(*unit, item)) return unit.get();
    }
    return nullptr;
}

// refusedUnits holds each unit asked for, refused or not, so none is asked for twice in one popup.
// Otherwise a unit that stays closed would be found again at each press, and the page could not be
// turned.
void LobbyManager::doButtonOpenUnitInChestReward(PlayerInfo* unit) {
    NetworkManager* const network = NetworkManager::Instance();
    const int code = unit->get(PLAYER_ID);
    // Beforehand, since a refusal for lack of money runs no continuation.
    refusedUnits.push_back(code);
    network->SendUnitOpenRequest(code);
    // A new login on the way brings new records.
    network->setPostAction([this, code] {
        if (PlayerInfo* const record = UserDataManager::Instance()->findUnit(code))
            doNetOpenUnitInChestReward(record, true);
    });
}

void LobbyManager::doNetOpenUnitInChestReward(PlayerInfo* record, bool consume) {
    UserDataManager* const account = UserDataManager::Instance();
    // consume is true for a unit completed by its pieces and false for pendingSummonRecord.
    record->doOpen(consume);
    record->isNew = true;
    account->checkNewObject();
    account->checkUpgrade();
    // Hands the drawing to drawSummon, in the popup or the sweep, whichever is open; when that
    // returns true, the page is shown again.
    rewardCanvas.subState = summonStep;
    setSummonCanvas(record);
}
