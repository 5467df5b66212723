// The pieces of all victory screens, from the set "gamewon".

#include <algorithm>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/bridge/KSUI.h"

namespace {

enum VictoryArt {
    ROW_BANNER = 0,
    ROW_TAP = 1,
    ROW_BACKGROUND = 2,
    ROW_ACCOUNT = 6,
    ROW_LEVEL_UP_MARK = 9,
    ROW_STARS = 15,  // three

    FRAME_ACCOUNT = 0,
    FRAME_EXP = 1,
    OBJECT_LEVEL = 20,
    OBJECT_NEXT_LEVEL = 21,
};

constexpr int soundVictory = 100;

// The frame in which each star lands.
constexpr std::array landingFrames = {1, 2, 2};
constexpr float landingSize = 1.1f;

float shake() {
    const float distance = Battle::scaled(static_cast<float>(randomBelow(5)));
    // The sign is drawn separately from the distance. One call serves one axis, so x and y move
    // independently.
    return randomBelow(2) ? distance : -distance;
}

}  // namespace

void InGameUI::setUpVictory() {
    // Comes first, because it resets tickers itself; the two resets below then have the last word.
    loadResultArt("gamewon");
    tickers[TICKER_BANNER].reset(-1);
    tickers[TICKER_BACKGROUND].reset(-1);
    Direction::hideBars();
    KSUI::Instance()->releaseLoadingPopup();
    Battle::playSound(soundVictory);
}

void InGameUI::startVictoryDisplay() {
    tickers[TICKER_TITLE].reset(-1);
    // One ticker for each landing frame; TICKER_STARS must therefore be followed by enough places
    // for three stars.
    playOnce(TICKER_STARS, landingFrames.size());
    starBounceScale = 1;
    // Forgets touches from before the display, which could otherwise count as the tap that ends
    // it.
    graphics->resetTouchInfo();
}

// Gives the place where banner, numbers and stars are drawn, so that all of them shake together.
// It also sets the drawing size for everything that follows, so it must be called before them and
// once per frame.
Vec2 InGameUI::procStarBounce() {
    bool lands = false;
    for (size_t star = 0; star < landingFrames.size(); ++star)
        lands = lands || tickers[TICKER_STARS + star].main.frame == landingFrames[star];

    Vec2 place = graphics->screenCentre;
    if (lands) {
        // A landing star makes the picture jump to 1.1 times its size. The place shakes just in
        // the landing frames, while the size eases back to 1 over the following ones.
        starBounceScale = landingSize;
        place.x += shake();
        place.y += shake();
    }
    Battle::ease(starBounceScale, 1, 15);
    graphics->setAniSize(starBounceScale);
    return place;
}

void InGameUI::drawVictoryBackground() {
    drawAni(resultTitleAni, graphics->screenCentre, ROW_BACKGROUND, &tickers[TICKER_BACKGROUND]);
}

void InGameUI::drawVictoryBanner(Vec2 place) {
    drawAni(resultTitleAni, place, ROW_BANNER, &tickers[TICKER_BANNER]);
}

bool InGameUI::drawStars(Vec2 place) {
    // Starts as true, so a victory without stars does not hold up the screen.
    bool haveLanded = true;
    // With &= instead of a short-circuiting &&, every star is drawn in each frame, even when an
    // earlier one is still on its way. The limit keeps the tickers and rows within the three that
    // exist.
    for (int star = 0; star < std::min<int>(Battle::manager().stars, landingFrames.size()); ++star)
        haveLanded &= drawAni(resultTitleAni, place, ROW_STARS + star, &tickers[TICKER_STARS + star]);
    return haveLanded;
}

bool InGameUI::drawTapToContinue(Vec2 place) {
    graphics->drawButton(resultTitleAni, ROW_TAP, 0, 0, place.x, place.y, false, true);
    return isResultTapped();
}

void InGameUI::drawResultAccountInfo() {
    const Vec2 place = graphics->screenCentre + Vec2{0, Battle::scaled(196)};
    // The level from before the battle, without any fraction; the bar leads from it to the next
    // whole level.
    const int level = static_cast<int>(UserDataManager::Instance()->levelBefore);
    graphics->setObjStr(resultTitleAni, ROW_ACCOUNT, FRAME_ACCOUNT, OBJECT_LEVEL, std::to_string(level));
    graphics->setObjStr(resultTitleAni, ROW_ACCOUNT, FRAME_ACCOUNT, OBJECT_NEXT_LEVEL,
                        std::to_string(level + 1));
    graphics->drawAniOneFrame(resultTitleAni, place, ROW_ACCOUNT, FRAME_ACCOUNT, nullptr);

    // The clip cuts the frame of the bar to the part that is filled. It has to be lifted right
    // after that frame, or whatever is drawn next would be cut too.
    graphics->setGaugeClip(resultTitleAni, ROW_ACCOUNT, FRAME_EXP, place,
                           LobbyManager::Instance()->procAccountGauge());
    graphics->drawAniOneFrame(resultTitleAni, place, ROW_ACCOUNT, FRAME_EXP, nullptr);
    graphics->reSetClip();
}

// Closed up over the empty slots. The hero battle's deck has four members and no leader.
void InGameUI::drawDeckPlayer(bool showLevel, bool showGauge) {
    UserDataManager& account = *UserDataManager::Instance();
    const bool isHeroBattle = battleType == BATTLE_HERO;
    NormalBattleInfo& deck = isHeroBattle ? account.heroBattle.deck : account.stageDeck;
    const int first = isHeroBattle ? 1 : 0;
    const int last = isHeroBattle ? 4 : deckSlots;
    int count = 0;
    // The filled slots are counted before drawing, because the place of the first icon depends on
    // their number. The last slot is included in both loops.
    for (int slot = first; slot <= last; ++slot) count += deck.getSlot(slot) != nullptr;

    const float spacing = Battle::scaled(130);
    // Centres the row: with three icons the first stands 130 to the left of the centre, with five
    // 260, before scaling.
    Vec2 place = graphics->screenCentre - Vec2{spacing * (count - 1) / 2, Battle::scaled(100)};
    for (int slot = first; slot <= last; ++slot) {
        PlayerInfo* const record = deck.getSlot(slot);
        // Skips the step to the next place as well, which is what closes the gap.
        if (!record) continue;

        LobbyManager::Instance()->drawPlayerIcon(place, record, 0.9f, showLevel, showGauge, false);
        // Each slot has a ticker of its own, found by the slot's number and not by the icon's
        // place in the row. The hero battle shows no such mark.
        if (!isHeroBattle && record->gaugeLevelUp)
            drawAni(resultTitleAni, place.x, place.y - Battle::scaled(70), ROW_LEVEL_UP_MARK,
                    &deckIconTicker[slot]);
        place.x += spacing;
    }
}
