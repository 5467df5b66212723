/*
 * Runs the chapter's map: each frame moves it towards mapTarget, then draws land, stages and
 * overlays and registers their buttons anew. A finger shifts mapTarget, and so does the choice of
 * a stage, which also starts a walk timed by stateTimer; at its end the pre-battle screen opens
 * over the dimmed map. Another chapter or mode is first written to the account, and restart() then
 * saves it and runs init() again, which loads the land and the stages that belong to it.
 */
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/Campaign.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"

namespace {

// "worldmap".
enum ScreenArt {
    ROW_NORMAL_SWITCH = 5,
    ROW_ELITE_SWITCH = 6,
    FRAME_SWITCH = 0,
    AREA_OTHER_MODE = 1,
    FRAME_STAR_TOTALS = 2,  // of the normal row, for both
    OBJECT_NORMAL_STARS = 0,
    OBJECT_ELITE_STARS = 1,

    ROW_ARROWS = 8,
    FRAME_NEXT = 0,
    FRAME_PREVIOUS = 1,

    ROW_CLOUDS = 9,
    ROW_CLOUDS_PART = 10,

    ROW_TITLE = 11,
    OBJECT_TITLE = 1,

    ROW_PANEL = 14,
    FRAME_PANEL_FRONT = 0,
    FRAME_PANEL_BACK = 1,
};

enum Dialogue { DIALOGUE_CHAPTER_NOT_CLEARED = 240, DIALOGUE_ELITE_NOT_CLEARED = 241 };

// From this chapter on, elite stages wait for one of the chapter before.
constexpr int firstGuardedChapter = 2;
// Counted from 0: elite stages of chapter 2 wait for the tenth elite stage of chapter 1. As
// chapters below firstGuardedChapter are let through first, the index of the chapter before is
// never negative.
constexpr int guardingStage = 9;

constexpr float secondsToSameStage = 0.5f;
constexpr float secondsToOtherStage = 1;
constexpr float panFactor = 4;  // x the finger's way
constexpr float arrowMargin = 50;
constexpr float dimmed = 0.8f;
constexpr float fadeRate = 4;

bool isCleared(ChapterInfo& chapter, int stage) {
    const SubChapterInfo* const info = chapter.getSubChapter(stage);
    return info && info->get(STAGE_STATE) == STAGE_CLEARED;
}

void tell(Dialogue dialogue) {
    DialogueManager::Instance()->init(dialogue, false);
    KSGraphics::Instance()->tutorialMode = true;
}

std::string starTotal(const ChapterInfo& chapter) {
    return app::Format("%02d/%02d", chapter.get(CHAPTER_STARS), chapter.get(CHAPTER_MAX_STARS));
}

}  // namespace

LobbyStageSelect::LobbyStageSelect()
    : account(UserDataManager::Instance()), markerAni(graphics->findAnimation("laboratory")) {
    mainAni = graphics->findAnimation("worldmap");
}

ChapterInfo& LobbyStageSelect::chapter() const { return *account->getNowChapter(); }

int LobbyStageSelect::chapterIndex() const { return account->get(ACCOUNT_CHAPTER); }

void LobbyStageSelect::init() {
    resetFade(FADE_UNDIM, 0);
    fingers = 0;
    resetTicker();
    graphics->resetButtonTicker();

    // restart() comes here without release(), so the former chapter's land has to go before its
    // pointer is overwritten.
    graphics->freeAniData(landAni, false);
    landAni = graphics->loadAniData("stage_bg" + std::to_string(chapterIndex()), graphics->aniScale, true,
                                    false, true);
    GameManager::Instance()->loadChapterData(chapterIndex());
    chapter().setStarCount();

    // Must come before setScroll(), which for elite stages measures the last node at the current
    // zoom.
    zoom = targetZoom = usualZoom;
    subState = STAGES_ENTERING;
    targetStage = chapter().currentStage;
    cloudsParted = false;
    cloudTicker.reset(1);
    setScroll();

    // setHeroAni() does nothing while heroAni is set. Clearing it first makes the leader load
    // afresh and play its arrival again; without a leader it stays null and no hero is drawn.
    heroAni = nullptr;
    setHeroAni(account->stageDeck.getLeader());
    for (Sparkle& sparkle : sparkles) {
        sparkle.played = false;
        sparkle.ticker.reset(1);
    }
    LobbyManager::Instance()->faceSoundPlayed = false;
}

void LobbyStageSelect::release() {
    graphics->freeAniData(landAni, false);
    landAni = heroAni = nullptr;
}

void LobbyStageSelect::dim() { setFade(FADE_DIM, dimmed, fadeRate); }

void LobbyStageSelect::undim() { setFade(FADE_UNDIM, 0, fadeRate); }

// ---- Panning ----

// In every state: a finger that is lifted or moved under a popup would count for ever, or throw
// the map when the popup has gone.
void LobbyStageSelect::touchPressEvent(float x, float /*y*/, int touchId) {
    if (touchId != 0) return;
    ++fingers;
    lastTouchX = x;
}

void LobbyStageSelect::touchReleaseEvent(float /*x*/, float /*y*/, int touchId) {
    // A release may come after init() or another screen has set the count to 0, so it must not
    // fall below that.
    if (touchId == 0) fingers = std::max(fingers - 1, 0);
}

void LobbyStageSelect::touchMoveEvent(float x, float /*y*/, int touchId) {
    if (touchId != 0) return;
    // The last position is kept up even while panning is barred, or the first free move would make
    // the map jump by the whole way since.
    const float way = x - std::exchange(lastTouchX, x);
    const bool isFree = subState < STAGES_WALKING && LobbyManager::Instance()->isUncovered(lobbyState);
    // A move from x 100 to 110 shifts the target by 40. It may pass the map's end here, as
    // moveMap() brings it back.
    if (isFree && fingers == 1) mapTarget += way * panFactor;
}

// ---- The frame ----

void LobbyStageSelect::drawStageSelect(bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    const bool isCurrent = lobby->currentScreen == this;
    if (isCurrent) {
        setHeroAni(account->stageDeck.getLeader());
    } else {
        // Makes setHeroAni() load again on return, so that a leader changed in the meantime shows.
        heroAni = nullptr;
        fingers = 0;  // the other screen hears of their release
    }
    if (subState == STAGES_ENTERING) subState = STAGES_IDLE;

    moveMap();
    graphics->resetButton();
    if (lobby->state == lobbyState) {
        // On its own screen the state overrules the caller: paint() passes true, yet a walk or a
        // reward popup still turns the buttons off. Beneath another screen the caller's value
        // stands.
        active = subState < STAGES_WALKING;
        lobby->drawLobbyHeaderButton(active, true);
    }
    drawLand();
    // Only the touch area, registered ahead of the stages' buttons; drawModeSwitch() paints the
    // picture later, over panel and clouds.
    addModeSwitchButton(active);
    drawStages(active);

    const Vec2 bottomLeft{0, graphics->screenHeight};
    for (const int frame : {FRAME_PANEL_BACK, FRAME_PANEL_FRONT})
        graphics->drawAniOneFrame(mainAni, bottomLeft, ROW_PANEL, frame, nullptr);
    drawClouds();
    drawStarGauge(active);
    drawModeSwitch();
    if (isCurrent) {
        Campaign::drawHeader();
        procWalk();
    }
    drawMoveChapterButton(active);
    drawTitle(active);

    // The reward popups come after the fade, so it does not darken them.
    drawFade();
    if (subState == STAGES_STAR_REWARD) {
        drawRewardPopup(true);
    } else if (subState == STAGES_REWARDS) {
        drawRewardGetPopup();
    }
}

void LobbyStageSelect::drawClouds() {
    // The parting row plays until it reports its end; from then on ROW_CLOUDS is drawn, until
    // init() starts over.
    const bool ended =
        graphics->drawAniCenter(mainAni, cloudsParted ? ROW_CLOUDS : ROW_CLOUDS_PART, &cloudTicker);
    if (cloudsParted || !ended) return;
    cloudsParted = true;
    cloudTicker.reset(-1);
}

void LobbyStageSelect::drawTitle(bool active) {
    const int frame = account->eliteMode;
    graphics->setObjStr(mainAni, ROW_TITLE, frame, OBJECT_TITLE,
                        chapter().name + " " + Campaign::stageLabel(chapter().currentStage));
    graphics->drawButton(
        mainAni, ROW_TITLE, frame, frame, Vec2{}, [this](int) { doButtonMoveWorldMap(); }, active);
}

// ---- Choosing a stage ----

bool LobbyStageSelect::isEliteRoadClosed() const {
    return account->eliteMode && chapterIndex() >= firstGuardedChapter &&
           !isCleared(account->eliteChapters[chapterIndex() - 1], guardingStage);
}

void LobbyStageSelect::doButtonStageSelect(int stage) {
    if (fingers > 1) return;
    if (isEliteRoadClosed()) return tell(DIALOGUE_ELITE_NOT_CLEARED);
    const SubChapterInfo* const info = chapter().getSubChapter(stage);
    if (!info || info->get(STAGE_STATE) == STAGE_LOCKED) return;

    // Has to be compared before walkTo(), which overwrites currentStage: afterwards each choice
    // would look like the same stage and wait 0.5 seconds instead of 1.
    stateTimer = stage == chapter().currentStage ? secondsToSameStage : secondsToOtherStage;
    subState = STAGES_WALKING;
    walkTo(stage);
}

void LobbyStageSelect::procWalk() {
    stateTimer -= graphics->frameTime;
    if (subState != STAGES_WALKING) return;
    setHeroPos();
    if (stateTimer >= 0) return;

    // The walk has to end here: procWalk() runs only while the map is the current screen, so under
    // the pre-battle screen nothing in it would leave STAGES_WALKING.
    subState = STAGES_IDLE;
    LobbyManager::Instance()->setState(LOBBY_MODE_SELECT, true);
    dim();
}

// ---- Other stages ----

void LobbyStageSelect::restart() {
    account->saveForNet();
    init();
    // init() puts the map at its left end; this sends it gliding to the current stage.
    setHeroPos();
}

void LobbyStageSelect::addModeSwitchButton(bool active) {
    const bool elite = account->eliteMode;
    const _HitRectF* const area = graphics->getHitRectByIdx(
        mainAni, elite ? ROW_ELITE_SWITCH : ROW_NORMAL_SWITCH, FRAME_SWITCH, AREA_OTHER_MODE);
    if (!area) return;
    // The area is measured from the bottom right corner: an x of -200 on a screen 1000 wide puts
    // its left edge at 800.
    graphics->drawEmptyButton(
        graphics->screenWidth + area->x, graphics->screenHeight + area->y, area->width, area->height,
        [this, elite](int) { doButtonEliteMode(!elite); }, active);
}

void LobbyStageSelect::drawModeSwitch() {
    const Vec2 corner{graphics->screenWidth, graphics->screenHeight};
    graphics->drawAniOneFrame(mainAni, corner, account->eliteMode ? ROW_ELITE_SWITCH : ROW_NORMAL_SWITCH,
                              FRAME_SWITCH, nullptr);
    graphics->setObjStr(mainAni, ROW_NORMAL_SWITCH, FRAME_STAR_TOTALS, OBJECT_NORMAL_STARS,
                        starTotal(account->normalChapters[chapterIndex()]));
    graphics->setObjStr(mainAni, ROW_NORMAL_SWITCH, FRAME_STAR_TOTALS, OBJECT_ELITE_STARS,
                        starTotal(account->eliteChapters[chapterIndex()]));
    graphics->drawAniOneFrame(mainAni, corner, ROW_NORMAL_SWITCH, FRAME_STAR_TOTALS, nullptr);
}

void LobbyStageSelect::doButtonEliteMode(bool elite) {
    // The last stage, index 9 of 10, must be cleared to leave the normal set. In elite mode the
    // test is skipped, so the way back is open.
    if (!account->eliteMode && !isCleared(chapter(), chapter().get(CHAPTER_STAGES) - 1))
        return tell(DIALOGUE_CHAPTER_NOT_CLEARED);
    if (elite == account->eliteMode) return;

    // Remembered for each chapter as well, so that doButtonMoveChapter() can bring back the set
    // last chosen there.
    account->eliteMode = account->eliteChoice[chapterIndex()] = elite;
    restart();
    KSSound::Instance()->playEffect("5021.mp3");
}

void LobbyStageSelect::drawMoveChapterButton(bool active) {
    const auto drawArrow = [&](int frame, float x) {
        graphics->drawButton(
            mainAni, ROW_ARROWS, frame, frame, {x, graphics->screenCentre.y},
            [this, frame](int) { doButtonMoveChapter(frame == FRAME_NEXT); }, active);
    };
    const float margin = arrowMargin * graphics->aniScale;
    if (chapterIndex() > 0) drawArrow(FRAME_PREVIOUS, margin);
    if (chapterIndex() < account->lastReleasedChapter) drawArrow(FRAME_NEXT, graphics->screenWidth - margin);
}

void LobbyStageSelect::doButtonMoveChapter(bool next) {
    const int index = chapterIndex() + (next ? 1 : -1);
    // The upper limit binds only the way forward. With 3 as the last released chapter, going on
    // from 3 is refused, but going back from 5 to 4 is not.
    if (index < 0 || (next && index > account->lastReleasedChapter)) return;

    account->set(ACCOUNT_CHAPTER, index);
    account->eliteMode = account->eliteChoice[index];
    restart();
}
