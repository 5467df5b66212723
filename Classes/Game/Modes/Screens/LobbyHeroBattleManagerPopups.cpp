// The rewards of the ranks, a ranker's team, and the news of another league.

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RankMark.h"
#include "Classes/Game/Lobby/RowList.h"
#include "Classes/Game/Modes/Screens/LeagueArt.h"
#include "Classes/Game/Modes/Screens/LobbyHeroBattleManager.h"
#include "engine/ui/PopupManager.h"

using namespace LeagueArt;

namespace {

// "popup".
enum RewardArt {
    ROW_REWARDS = 4,
    FRAME_WINDOW = 0,
    FRAME_FIRST_TAB = 1,  // each once plain and once chosen
    FRAME_BAND = 11,
    FRAME_BAND_REWARDS = 14,
    OBJECT_BAND_RANKS = 2,
};
// Each reward takes four objects in a row within one frame, so the second reward's amount is
// object 4 + 2 = 6 and the third one's plate is object 8.
enum RewardObject {
    OBJECT_PLATE = 0,
    OBJECT_ICON = 1,
    OBJECT_AMOUNT = 2,
    OBJECT_SIGN = 3,
    OBJECTS_A_REWARD = 4
};
enum CloseArt { ROW_CLOSE = 53, FRAME_CLOSE = 2 };  // "mode"
enum RankerObject { OBJECT_FACE = 7, OBJECT_RANK_MARK = 9, OBJECT_FIRST_MEMBER = 16 };
enum AnnouncementRow { ROW_LEAGUE_NAME = 16, ROW_COMES = 18, ROW_RESTS = 19 };  // "msg_levelup"

// A row of the table names only the last rank of its band; the first follows from the row above.
constexpr int lastRankColumn = 0;
constexpr int mostRewards = 3;
constexpr int mostMembers = 6;

KSAnimationInfo* popupAni() { return PopupManager::Instance()->mainAni; }

// A band of a single rank is written as one number: 1 and 1 give "1", while 4 and 10 give "4 ~
// 10".
std::string ranksText(int first, int last) {
    return first == last ? std::to_string(last) : std::to_string(first) + " ~ " + std::to_string(last);
}

}  // namespace

// Both popups share this one canvas, and subState alone tells which of them is open. It stays set
// while the popup closes; the popup's own draw method puts it back to IDLE.
void LobbyHeroBattleManager::openPopup(SubState popup) {
    popupCanvas.openPopup();
    subState = popup;
}

// ---- The rewards of the ranks ----

void LobbyHeroBattleManager::doButtonShowReward() {
    openPopup(SHOWS_REWARDS);
    rewardLeague = 0;
    // Held only while the popup is open: drawReward releases it at the end. It has to be loaded
    // before setRows below, which needs its row count.
    rewardTable.load("infinity_rank_reward", false);
    const auto heightOf = [this](RewardArt frame) {
        return graphics->getAreaH(popupAni(), ROW_REWARDS, frame, 0);
    };
    setRows(popupCanvas.scroll, heightOf(FRAME_WINDOW), heightOf(FRAME_BAND), rewardTable.rowCount());
}

// Only starts the closing. The table and subState are left alone, since drawReward needs both for
// the frames until getPopupScale reports the end.
void LobbyHeroBattleManager::doButtonHideReward() { popupCanvas.hidePopup(-1, true); }

void LobbyHeroBattleManager::drawReward() {
    if (popupCanvas.getPopupScale()) {
        subState = IDLE;
        rewardTable.release();
        // A drag or a fling of its list isn't one of the rankers'.
        graphics->resetScroll();
        graphics->resetScrollVelocity();
        return setScroll();
    }

    const KSDrawGuard guard(*graphics);
    const Vec2 centre = graphics->screenCentre;
    popupCanvas.startPopup();
    graphics->drawAniOneFrameCenter(popupAni(), ROW_REWARDS, FRAME_WINDOW, nullptr);
    for (int league = 0; league < leagues; ++league) {
        // A tab's two frames lie side by side, the chosen one second. With league 1 shown, league
        // 0 draws frame 1, league 1 draws 1 + 2 + 1 = 4, and league 2 draws 5.
        const int frame = FRAME_FIRST_TAB + 2 * league + (league == rewardLeague);
        graphics->drawButton(popupAni(), ROW_REWARDS, frame, frame, centre,
                             [this, league](int) { doButtonRewardTap(league); });
    }
    const auto hide = [this](int) { doButtonHideReward(); };
    graphics->drawButton(modeAni, ROW_CLOSE, FRAME_CLOSE, FRAME_CLOSE, centre, hide);
    graphics->setBackButtonAction(hide);
    RowList::draw(popupCanvas.scroll, graphics->placedArea(popupAni(), ROW_REWARDS, FRAME_WINDOW, centre),
                  true, [this](int band, Vec2 pos) { drawRewardBand(band, pos); });
}

void LobbyHeroBattleManager::drawRewardBand(int band, Vec2 pos) {
    // The band starts one past the last rank of the row above: if rows 0 and 1 end at ranks 1 and
    // 3, band 1 reads "2 ~ 3".
    const int firstRank = rewardTable.getInt(band - 1, lastRankColumn) + 1;
    graphics->setObjStr(popupAni(), ROW_REWARDS, FRAME_BAND, OBJECT_BAND_RANKS,
                        ranksText(firstRank, rewardTable.getInt(band, lastRankColumn)));
    graphics->drawAniOneFrame(popupAni(), pos, ROW_REWARDS, FRAME_BAND, nullptr);

    int first = 0;
    // The pair of numbers moves on by two with each league: 0 and 1 for the first, 4 and 5 for the
    // third.
    for (const Reward& reward :
         rewardsInRow(rewardTable, band, 2 * rewardLeague, 2 * rewardLeague + 1, mostRewards)) {
        graphics->setObjStr(popupAni(), ROW_REWARDS, FRAME_BAND_REWARDS, first + OBJECT_AMOUNT,
                            fullAmountText(reward.amount));
        // OBJECT_ICON is left out, as it only marks the place where drawItemIcon puts the item
        // below.
        for (const int object : {OBJECT_PLATE, OBJECT_AMOUNT, OBJECT_SIGN})
            graphics->drawAniOneObj(popupAni(), pos, ROW_REWARDS, FRAME_BAND_REWARDS, first + object,
                                    nullptr);

        const bool isMoney = DesignTables::getDataKind(reward.code) == KIND_MONEY;
        lobby().drawItemIcon(
            graphics->getObjPos(popupAni(), ROW_REWARDS, FRAME_BAND_REWARDS, first + OBJECT_ICON, &pos),
            reward.code, isMoney ? 0.65f : 0.5f, !isMoney);
        first += OBJECTS_A_REWARD;
    }
}

// ---- A ranker's team ----

void LobbyHeroBattleManager::doButtonShowRanKerInfo(int rank) {
    // The rank counts from one. It is kept that way for the rank mark, and drawUserDeckInfo takes
    // one off wherever it needs an index.
    openPopup(SHOWS_RANKER);
    shownRank = rank;
}

void LobbyHeroBattleManager::doButtonUserDeckInfoHide() { popupCanvas.hidePopup(-1, true); }

void LobbyHeroBattleManager::drawUserDeckInfo() {
    const auto& rankers = account->heroBattle.deck.rankers;
    // The popup also ends at once when the list holds fewer rankers than the shown rank. With four
    // rankers, rank 4 reads index 3, and rank 5 would read past the end.
    if (popupCanvas.getPopupScale() || shownRank > std::ssize(rankers)) {
        subState = IDLE;
        return;
    }

    const KSDrawGuard guard(*graphics);
    const Vec2 centre = graphics->screenCentre;
    const auto hide = [this](int) { doButtonUserDeckInfoHide(); };
    popupCanvas.startPopup();
    // The button covers the whole screen, so a tap beside the close key hides the popup as well.
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, hide);
    graphics->setBackButtonAction(hide);
    drawRankerTexts(shownRank - 1, artRankerPopup, {.level = 11, .name = 12, .score = 15, .power = 13},
                    centre);
    drawKey(artRankerClose, centre, true, hide);
    drawRankMark(mainAni, placeOf(artRankerPopup, OBJECT_RANK_MARK, centre), shownRank);

    // Member 0 appears twice: as the large face, and again as the first of the six members at
    // objects 16 to 21.
    const ClientUserInfo& ranker = *rankers[shownRank - 1].user;
    lobby().drawPlayerIcon(placeOf(artRankerPopup, OBJECT_FACE, centre), ranker.member(0), faceSize, false,
                           false, false);
    for (int index = 0; index < mostMembers; ++index) {
        lobby().drawPlayerIcon(placeOf(artRankerPopup, OBJECT_FIRST_MEMBER + index, centre),
                               ranker.member(index), 1.2f, true, false, false);
    }
}

// ---- Another league ----

void LobbyHeroBattleManager::drawShowLeagueType() {
    // The announcement goes through three steps, one call of this method for each frame. LOADS
    // prepares the animation and draws nothing yet, COMES plays a row until drawAni reports its
    // end, and RESTS shows another row until the player taps.
    KSTicker& ticker = tickers[TICKER_ANNOUNCEMENT];
    if (announcement == ANNOUNCEMENT_LOADS) {
        announcement = ANNOUNCEMENT_COMES;
        announcementAni = Battle::findOrLoad("msg_levelup");
        graphics->setObjStrAllFrame(announcementAni, ROW_LEAGUE_NAME, 0, leagueName());
        ticker.reset(1);
        return setFade(FADE_DIM, 0.8f, 2);
    }

    if (announcement == ANNOUNCEMENT_RESTS) {
        drawAni(announcementAni, graphics->screenCentre, ROW_RESTS, &ticker);
        // This button exists only in the resting step, so a tap can't cut the coming short or free
        // the animation while that still plays.
        graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight,
                                  [this](int) { doButtonShowLeagueType(); });
    } else if (drawAni(announcementAni, graphics->screenCentre, ROW_COMES, &ticker)) {
        announcement = ANNOUNCEMENT_RESTS;
        ticker.reset(-1);
    }

    // Drawn after the animation in both steps, so the emblem lies above it.
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1.1f);
    drawEmblem(graphics->screenCentre);
}

void LobbyHeroBattleManager::doButtonShowLeagueType() {
    subState = IDLE;
    // The pointer is emptied in the same step that frees the data, so nothing is left pointing at
    // it; the next ANNOUNCEMENT_LOADS fetches the animation again.
    graphics->freeAniData(std::exchange(announcementAni, nullptr), false);
    setFade(FADE_UNDIM, 0, 6);
}
