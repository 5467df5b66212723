/*
 * Runs the scene that presents a newly summoned hero or unit. setSummonCanvas prepares the shared
 * summonCanvas, then drawSummon is called frame after frame and answers true once the scene is
 * over. Its sub-state goes from intro to shown to leaving, moved on by an animation's end, by the
 * timer or by a touch anywhere. The intro settles summonPos, which the later steps draw at and the
 * exit moves upward.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/StarRow.h"
#include "app/GameCanvas.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

namespace {

constexpr int captionText = 850;

enum SummonStep { SUMMON_INTRO = 0, SUMMON_SHOWN = 1, SUMMON_LEAVING = 2 };
// Slots in summonCanvas.tickers. The exit animation runs on TICKER_AURA too, so that ticker has to
// be reset between the two.
enum SummonTicker { TICKER_AURA = 10, TICKER_FLASH = 11, TICKER_FIGURE = 12 };

constexpr int objectCaption = 6;

constexpr float figureSize = 1.5f;

// x aniScale
constexpr float riseEachFrame = 120;
constexpr float starsAboveBottom = 150;

constexpr float secondsOfHero = 2;
constexpr float secondsOfAllStars = 10;

bool isUnit(const PlayerInfo& record) { return record.get(PLAYER_KIND) == KIND_UNIT; }

KSAnimationInfo* commonUi() { return GameManager::Instance()->mainAni; }

}  // namespace

void LobbyManager::setSummonCanvas(PlayerInfo* record) {
    summonCanvas.resetUiCanvas();
    summonCanvas.tickers[TICKER_FLASH].reset(1);
    setHeroInfo(record);
    summonCanvas.setFade(FADE_DIM, 1, 5);
    summonSkipped = false;
    // Without a record there is no text for the caption, but the canvas, the fade and the skip
    // flag have been reset by now.
    if (!record) return;
    graphics->setObjStrAllFrame(commonUi(), COMMON_ROW_SUMMON_CAPTION, objectCaption,
                                formatText(graphics->getStrData(captionText), {record->text}));
}

bool LobbyManager::drawSummon() {
    if (!selectedHero) return true;  // a new login has taken it

    summonCanvas.drawFade();
    if (summonCanvas.subState == SUMMON_INTRO) {
        drawSummonIntro();
    } else if (summonCanvas.subState == SUMMON_SHOWN) {
        drawSummonShown();
    } else if (drawSummonLeaving()) {
        return true;
    }
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight,
                              [this](int) { doButtonSummonCanvas(); });

    // Tested after the step has run, so the stars appear in the very frame that ends the intro.
    if (summonCanvas.subState != SUMMON_INTRO && isUnit(*selectedHero)) drawSummonStars();
    summonCanvas.stateTimer += graphics->frameTime;
    return false;
}

void LobbyManager::doButtonSummonCanvas() {
    if (summonCanvas.subState == SUMMON_INTRO) {
        showSummoned();
    } else if (summonCanvas.subState == SUMMON_SHOWN) {
        dismissSummoned();
        // Only the shown step compares the timer with a limit, so this jump can't end the exit
        // early.
        summonCanvas.stateTimer = secondsOfAllStars;
    } else {
        summonSkipped = true;
    }
}

// ---- Its steps ----

void LobbyManager::drawSummonIntro() {
    const AREAINFO* const body = graphics->getArea(heroInfoAni, 0, 0, 0);
    // PLAYER_SCALE counts in ten-thousandths: 10000 gives 1.5, 8000 gives 1.2.
    const float size = figureSize * selectedHero->get(PLAYER_SCALE) / 10000;
    // Puts the middle of the body at the screen's centre, not the figure's origin. At size 1.5 a
    // centerY of -80 moves the origin 120 down. Without an area the origin itself is centred.
    summonPos = graphics->screenCentre - Vec2{0, body ? size * body->rect.centerY : 0};

    drawAni(commonUi(), graphics->screenCentre, COMMON_ROW_SUMMON_AURA, &summonCanvas.tickers[TICKER_AURA]);
    drawSummonFigure(summonPos);
    // With low graphics the flash is never drawn and the intro lasts a single frame.
    if (UserDataManager::Instance()->lowGraphics ||
        drawAni(commonUi(), summonPos, COMMON_ROW_SUMMON_FLASH, &summonCanvas.tickers[TICKER_FLASH]))
        showSummoned();
}

void LobbyManager::showSummoned() {
    summonCanvas.subState = SUMMON_SHOWN;
    summonCanvas.stateTimer = 0;
    // A touch gets here without passing drawSummon's check, so the hero may be missing; then no
    // voice plays.
    const int voice = selectedHero ? selectedHero->get(PLAYER_VOICE) : 0;
    if (voice > 0) KSSound::Instance()->playEffect(std::to_string(voice) + ".mp3");

    for (KSTicker& star : summonStarTickers) star.reset(1);
    summonCanvas.tickers[TICKER_AURA].reset(1);
    summonCanvas.tickers[TICKER_FLASH].reset(-1);
}

void LobbyManager::drawSummonShown() {
    drawAni(commonUi(), graphics->screenCentre, COMMON_ROW_SUMMON_AURA, &summonCanvas.tickers[TICKER_AURA]);
    drawSummonFigure(summonPos);
    // A unit stays a second longer for each evolution: at evolution 3 it leaves after 4 seconds.
    const float seconds = isUnit(*selectedHero) ? selectedHero->get(PLAYER_EVOLUTION) + 1 : secondsOfHero;
    if (summonCanvas.stateTimer > seconds) dismissSummoned();
}

void LobbyManager::dismissSummoned() {
    summonCanvas.subState = SUMMON_LEAVING;
    summonCanvas.tickers[TICKER_AURA].reset(1);
    summonCanvas.setFade(FADE_UNDIM, 0, 1);
}

bool LobbyManager::drawSummonLeaving() {
    if (drawAni(commonUi(), graphics->screenCentre, COMMON_ROW_SUMMON_EXIT,
                &summonCanvas.tickers[TICKER_AURA])) {
        releaseSummoned();
        return true;
    }
    // Counted by frames, not by time: at an aniScale of 0.5 the figure rises 60 each frame.
    summonPos.y -= graphics->aniScale * riseEachFrame;
    drawSummonFigure(summonPos);
    return summonSkipped;
}

// The figure stays for who goes on drawing it: the battle, or the screen of heroes or units.
void LobbyManager::releaseSummoned() {
    if (!GameCanvas::Instance()->isInBattle()) {
        if (screenState() != LOBBY_HEROES && screenState() != LOBBY_UNITS) releaseHeroInfo();
        return;
    }
    PlayerManager* const units = GameManager::Instance()->playerManager.get();
    // Cleared before releaseHeroInfo, which then no longer finds an animation that the battle's
    // units hold under the same name.
    if (heroInfoAni && units && units->getPlayerAni(heroInfoAni->name)) heroInfoAni = nullptr;
    releaseHeroInfo();
}

// ---- What it shows ----

void LobbyManager::drawSummonFigure(Vec2 pos) {
    if (!heroInfoAni) return;
    const KSDrawGuard guard(*graphics);
    poseFigure(figureSize, -1);
    drawAni(heroInfoAni, pos, 0, &summonCanvas.tickers[TICKER_FIGURE]);
}

void LobbyManager::drawSummonStars() {
    const float y = graphics->screenHeight - starsAboveBottom * graphics->aniScale;
    drawStarRow(summonCanvas, y, selectedHero->get(PLAYER_EVOLUTION), summonStarTickers);
}
