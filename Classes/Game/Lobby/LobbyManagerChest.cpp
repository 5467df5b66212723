/*
 * Plays the opening of a reward chest frame by frame and then shows what was in it, one card for
 * each entry of rewardQueue. drawChestRewardCanvas starts a round and hands over to drawChestStep,
 * which moves rewardCanvas.subState from opening to dealing to shown. The cards take their places
 * from the dealing row at the frame of the shared chestTicker, and turn over by stateTimer or all
 * at once by a press. Further presses go through the completed units, with the summon step in
 * between, until closeChest frees the art and runs the close action.
 */
#include <algorithm>
#include <span>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

namespace {

// Values of rewardCanvas.subState. summonStep is a case of the same switch, so it has to differ
// from these.
enum ChestStep { CHEST_LOAD = 0, CHEST_OPENING = 1, CHEST_DEALING = 2, CHEST_SHOWN = 3 };

// Of "msg_levelup".
enum ChestArt {
    ROW_BACKGROUND = 7,
    ROW_CHEST = 33,
    ROW_TURNING = 34,
    ROW_DEALING = 36,  // its objects are the cards' places
    ROW_BONUS_GLOW = 38,

    FRAME_BUTTON = 2,
    OBJECT_FIRST_CARD = 1,
    OBJECT_ONLY_CARD = 11,
};

// Of the cards, in the art of all screens.
enum CardArt {
    FRAME_CAN_EVOLVE = 0,
    FRAME_CAN_UNLOCK = 1,
    FRAME_HERO_MARK = 1,
    FRAME_FIRST_COMPARISON = 3,

    OBJECT_GROUND = 0,
    OBJECT_PICTURE = 1,
    OBJECT_AMOUNT = 3,
    OBJECT_NAME = 4,
};

constexpr int chestTicker = 19;
// Counted from 0, so this is the eleventh card.
constexpr int bonusCard = 10;
constexpr int highestRowGrade = 5;
constexpr int highestFaceGrade = 9;

constexpr float smallCardSize = 0.75f;
constexpr float pictureSize = 1.5f;
constexpr float buttonSize = 0.7f;

// x aniScale
constexpr float buttonDrop = 130;
constexpr float markShift = 15;

constexpr float secondsBetweenCards = 0.1f;
constexpr float secondsToBonusGlow = 1.2f;
constexpr float secondsToBonus = 1.5f;

KSAnimationInfo* cardAni() { return GameManager::Instance()->mainAni; }

// Grades above 5 share the last row: grade 7 gives first + 5. The lower end is not checked here;
// chestCardGrade already returns at least 0.
int rowOfGrade(eCommonUiRow first, int grade) { return first + std::min(grade, highestRowGrade); }

// The ground, the caller's picture, and then all that lies over it.
void drawCardFace(Vec2 pos, int row, int grade, const std::string& name, const std::string& amount,
                  const std::function<void(Vec2)>& drawPicture) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const FRAMEINFO* const face = cardAni() ? cardAni()->frameAt(row, grade) : nullptr;
    if (!face) return;

    graphics.drawAniOneObj(cardAni(), pos, row, grade, OBJECT_GROUND, nullptr);
    // The picture is drawn by the caller at the place of OBJECT_PICTURE, between the ground and
    // the rest. The loop below therefore starts one object later.
    drawPicture(graphics.getObjPos(cardAni(), row, grade, OBJECT_PICTURE, &pos));
    // Both texts have to be set before the loop draws the objects that carry them.
    graphics.setObjStr(cardAni(), row, grade, OBJECT_NAME, name);
    graphics.setObjStr(cardAni(), row, grade, OBJECT_AMOUNT, amount);
    for (int object = OBJECT_PICTURE + 1; object < std::ssize(face->objects); ++object)
        graphics.drawAniOneObj(cardAni(), pos, row, grade, object, nullptr);
}

std::string gainOf(const SubChapterReward& reward) { return "+" + KSUtil::shortNumber(reward.amount); }

// A unit is known by the first item its level-up costs. Null means the item belongs to no unit,
// and drawPiecesCard then shows a plain item.
const PlayerInfo* findUnitOfPieces(int item) {
    for (const auto& unit : UserDataManager::Instance()->units)
        if (!unit->levelUp.isEmpty() && unit->levelUp.items.front().itemId == item) return unit.get();
    return nullptr;
}

}  // namespace

// ---- The steps ----

void LobbyManager::drawChestRewardCanvas() {
    const KSDrawGuard guard(*graphics);
    graphics->resetButton();
    // Runs in the first frame of a round only, and closes cards left open by an earlier one.
    if (rewardCanvas.subState == CHEST_LOAD) {
        resetChestCards(-1);
        rewardCanvas.subState = CHEST_OPENING;
    }
    msgAni = loadSet("msg_levelup");
    graphics->drawAniOneFrameCenter(msgAni, ROW_BACKGROUND, 0, &rewardCanvas.tickers[chestTicker]);
    drawChestStep();
}

// At most one change of step happens in a call, so a new step is first drawn in the next frame.
void LobbyManager::drawChestStep() {
    KSTicker& ticker = rewardCanvas.tickers[chestTicker];
    const Vec2 centre = graphics->screenCentre;
    switch (rewardCanvas.subState) {
        case CHEST_OPENING:
            if (!drawAni(msgAni, centre, ROW_CHEST, &ticker)) return;
            // The dealing row uses the same ticker and must begin at its start.
            ticker.reset(1);
            rewardCanvas.subState = CHEST_DEALING;
            return;
        case CHEST_DEALING: {
            // The row is drawn before the cards, which look up their places by the frame of this
            // ticker.
            const bool dealt = graphics->drawAni(msgAni, centre, ROW_DEALING, &ticker, false);
            drawChestCards();
            if (!dealt) return;
            // Sets stateTimer to 0 again, so the delays of the cards count from the end of the
            // dealing.
            resetChestCards(1);
            rewardCanvas.subState = CHEST_SHOWN;
            return;
        }
        case CHEST_SHOWN: {
            const auto next = [this](int) { doButtonChestReward(); };
            // The timer runs in this step alone. While the cards are dealt it stays at 0 and none
            // of them turns.
            rewardCanvas.stateTimer += graphics->frameTime;
            drawChestCards();
            graphics->setAniSize(buttonSize);
            graphics->drawButton(msgAni, ROW_BACKGROUND, FRAME_BUTTON, FRAME_BUTTON,
                                 centre + Vec2{0, buttonDrop * graphics->aniScale}, next);
            graphics->setBackButtonAction(next);
            return;
        }
        // The cards are shown again after a summon, so the next press can find another completed
        // unit or close the chest.
        case summonStep:
            if (drawSummon()) rewardCanvas.subState = CHEST_SHOWN;
    }
}

void LobbyManager::resetChestCards(int plays) {
    rewardCanvas.stateTimer = 0;
    for (ChestCard& card : chestCards) {
        card.side = ChestCard::CLOSED;
        card.ticker.reset(plays);
    }
    bonusOpeningTicker.reset(1);
    bonusGlowTicker.reset(-1);
}

// The first press only turns over what is not open yet. Once all cards are open, a press opens a
// completed unit if there is one, and otherwise closes the chest.
void LobbyManager::doButtonChestReward() {
    bool turnedAny = false;
    // The |= makes no short cut, so every card is opened even after the first hit. With sides
    // OPEN, OPENING and CLOSED all three end up OPEN and turnedAny is true.
    for (ChestCard& card : std::span(chestCards).first(chestCardCount()))
        turnedAny |= std::exchange(card.side, ChestCard::OPEN) != ChestCard::OPEN;
    if (turnedAny) return;

    PlayerInfo* const unit = findCompletedUnit(0, static_cast<int>(rewardQueue.size()));
    unit ? doButtonOpenUnitInChestReward(unit) : closeChest();
}

// msgAni and rewardCloseAction are emptied before their old values are used. An action that sets a
// new rewardCloseAction therefore keeps it.
void LobbyManager::closeChest() {
    rewardCanvas.resetTicker();
    resetChestCards(-1);
    graphics->freeAniData(std::exchange(msgAni, nullptr), false);
    // Last, since it may open what needs the same art.
    if (const auto action = std::exchange(rewardCloseAction, nullptr)) action();
}

// ---- The cards ----

int LobbyManager::chestCardCount() const {
    // Rewards beyond the size of chestCards get no card.
    return static_cast<int>(std::min(rewardQueue.size(), chestCards.size()));
}

bool LobbyManager::isBonusCard(int card) const { return elevenPull && card == bonusCard; }

// The card must be a valid index of rewardQueue. Gear that is not found counts as grade 0, and the
// result is kept within 0 to 9 because it also picks the frame of the card's face.
int LobbyManager::chestCardGrade(int card) const {
    const SubChapterReward& reward = *rewardQueue[card];
    const ItemInfo* const gear = UserDataManager::Instance()->findGearItemID(reward.uid);
    const int grade = !chestHoldsGear ? getItemGrade(reward.code) : gear ? gear->get(GEAR_GRADE) : 0;
    return std::clamp(grade, 0, highestFaceGrade);
}

// Once they are dealt, the ticker stays on the row's last frame.
void LobbyManager::drawChestCards() {
    const int count = chestCardCount();
    const int frame = rewardCanvas.tickers[chestTicker].main.frame;
    // Cards 0 to 10 lie on objects 1 to 11. A single card takes object 11, the same place as the
    // bonus card.
    for (int card = 0; msgAni && card < count; ++card) {
        const KSAniObjInfo* const object =
            msgAni->objectAt(ROW_DEALING, frame, count == 1 ? OBJECT_ONLY_CARD : OBJECT_FIRST_CARD + card);
        if (!object) continue;

        // While the cards are dealt they follow the moving values, if the row has a timeline.
        // Afterwards they rest on the base values.
        const bool flies = rewardCanvas.subState == CHEST_DEALING && msgAni->row(ROW_DEALING)->timeline;
        const AniObjectValues& place = flies ? object->live : object->base;
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(count == 1 || isBonusCard(card) ? 1 : smallCardSize);
        graphics->setAlphaF(place.alpha);
        graphics->setAniRotate(place.rotation);
        drawChestCard(card, graphics->screenCentre + Vec2{place.x, place.y});
    }
}

// The bonus card glows from 1.2 seconds on, 0.3 before it begins to turn, or at once if a press
// has opened it. The glow is drawn last and lies over the card.
void LobbyManager::drawChestCard(int card, Vec2 pos) {
    const bool glows =
        rewardCanvas.stateTimer > secondsToBonusGlow || chestCards[card].side == ChestCard::OPEN;
    if (chestCards[card].side == ChestCard::OPEN) {
        const int grade = chestCardGrade(card);
        const SubChapterReward& reward = *rewardQueue[card];
        chestHoldsGear ? drawGearCard(reward, pos, grade) : drawPiecesCard(reward, pos, grade);
        drawAni(cardAni(), pos, rowOfGrade(COMMON_ROW_CARD_SHINE, grade), &chestCards[card].ticker);
    } else {
        turnChestCard(card, pos);
    }
    if (isBonusCard(card) && glows) drawAni(msgAni, pos, ROW_BONUS_GLOW, &bonusGlowTicker);
}

// It shows its back until its time has come.
void LobbyManager::turnChestCard(int card, Vec2 pos) {
    // These are references, so setting side changes the card itself.
    auto& [side, ticker] = chestCards[card];
    if (side == ChestCard::OPENING) {
        if (!drawAni(msgAni, pos, ROW_TURNING, isBonusCard(card) ? &bonusOpeningTicker : &ticker)) return;
        side = ChestCard::OPEN;
    } else {
        drawAni(cardAni(), pos, rowOfGrade(COMMON_ROW_CARD_BACK, chestCardGrade(card)), &ticker);
        // Card 3 waits for 0.3 seconds, the bonus card for 1.5 instead of 1.0. The <= keeps card 0
        // closed while the timer is still 0 during the dealing.
        if (rewardCanvas.stateTimer <= (isBonusCard(card) ? secondsToBonus : card * secondsBetweenCards))
            return;
        side = ChestCard::OPENING;
    }
    // Reached only when the side has changed, so that the turning or the shine starts from its
    // beginning.
    ticker.reset(1);
}

void LobbyManager::drawGearCard(const SubChapterReward& reward, Vec2 pos, int grade) {
    const ItemInfo* const gear = UserDataManager::Instance()->findGearItemID(reward.uid);
    if (!gear) return;

    // The blank takes the place of an amount, which gear does not have.
    drawCardFace(pos, COMMON_ROW_GEAR_CARD, grade, gear->text, " ",
                 [&](Vec2 place) { drawGearItem(place, gear, pictureSize, {.pictureOnly = true}); });
    // The marks move with the size of the card: at size 0.75 and an aniScale of 2 the shift is 15
    // x 2 x 0.75 = 22.5.
    const float shift = markShift * graphics->aniScale * graphics->draw.size;
    graphics->drawAniOneObj(cardAni(), pos + Vec2{shift, -shift}, COMMON_ROW_GEAR_MARKS, FRAME_HERO_MARK,
                            gear->get(GEAR_HERO) - 1, nullptr);
    graphics->drawAniOneFrame(cardAni(), pos - Vec2{shift, shift}, COMMON_ROW_GEAR_MARKS,
                              FRAME_FIRST_COMPARISON + int{gear->comparison}, nullptr);
}

void LobbyManager::drawPiecesCard(const SubChapterReward& reward, Vec2 pos, int grade) {
    const PlayerInfo* const unit = findUnitOfPieces(reward.code);
    if (!unit) return drawItemCard(reward, pos, grade);

    drawCardFace(pos, COMMON_ROW_PIECES_CARD, grade, unit->text, gainOf(reward),
                 [&](Vec2 place) { drawSmallFace(place, unit, pictureSize); });
    const bool owned = unit->get(PLAYER_OWNED);
    // front() needs a cost to exist, and findUnitOfPieces returns only units that have one. An
    // owned unit is marked when it can evolve, another when its first cost is met.
    if (owned ? unit->evolutionBadge : unit->levelUp.items.front().isMet())
        graphics->drawAniOneFrame(cardAni(), pos, COMMON_ROW_UNIT_MARKS,
                                  owned ? FRAME_CAN_EVOLVE : FRAME_CAN_UNLOCK, nullptr);
}

void LobbyManager::drawItemCard(const SubChapterReward& reward, Vec2 pos, int grade) {
    drawCardFace(pos, COMMON_ROW_PIECES_CARD, grade, getItemName(reward.code), gainOf(reward),
                 [&](Vec2 place) { drawItemIcon(place, reward.code, pictureSize, false); });
}
