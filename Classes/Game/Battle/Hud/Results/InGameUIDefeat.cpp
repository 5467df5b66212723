// The pieces of all defeat screens, from the set "gameover". The short layout is the title
// alone; the full one lifts it, to make room for a mode's numbers.

#include "Classes/Game/Battle/Battle.h"

namespace {

enum DefeatArt { ROW_BACK = 0, ROW_SIDE = 1, ROW_TAP_LINE = 7, ROW_TITLE_ENTERS = 9, ROW_TITLE = 10 };

// Among the tickers of the stars.
enum PartTicker { TICKER_BACK = 1, TICKER_RIGHT = 2, TICKER_LEFT = 3 };

}  // namespace

void InGameUI::setUpDefeat() { loadResultArt("gameover"); }

bool InGameUI::drawDefeatTitle(DefeatLayout layout) {
    if (!drawDefeatHeadline(layout, ROW_TITLE_ENTERS)) return false;

    playOnce(TICKER_REPLY, 3);
    playOnce(TICKER_STARS, 3);
    tickers[TICKER_TITLE].reset(-1);
    tickers[TICKER_TAP_LINE].reset(-1);
    stateTimer = 1;
    return true;
}

void InGameUI::drawDefeat(DefeatLayout layout) {
    if (layout != DEFEAT_SHORT) {
        const Vec2 centre = graphics->screenCentre;
        graphics->setAniFlip(true);
        drawAni(resultTitleAni, centre.x - artScaled(440), centre.y, ROW_SIDE, &tickers[TICKER_LEFT]);
        graphics->setAniFlip(false);
        drawAni(resultTitleAni, centre.x + artScaled(420), centre.y, ROW_SIDE, &tickers[TICKER_RIGHT]);
    }
    drawDefeatHeadline(layout, ROW_TITLE);
}

bool InGameUI::drawDefeatHeadline(DefeatLayout layout, int row) {
    Vec2 place = graphics->screenCentre;
    if (layout != DEFEAT_SHORT) drawAni(resultTitleAni, place, ROW_BACK, &tickers[TICKER_BACK]);

    const KSDrawGuard guard(*graphics);
    if (layout == DEFEAT_FULL) {
        graphics->setAniSize(0.8f);
        place.y -= Battle::scaled(260);
    }
    return drawAni(resultTitleAni, place, row, &tickers[TICKER_TITLE]);
}

bool InGameUI::drawDefeatTap() {
    drawAni(resultTitleAni, graphics->screenCentre + Vec2{0, Battle::scaled(280)}, ROW_TAP_LINE,
            &tickers[TICKER_TAP_LINE]);
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight);
    return isResultTapped();
}
