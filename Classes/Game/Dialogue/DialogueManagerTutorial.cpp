/*
 * Plays a tutorial as a list of table rows. setTutorial loads the table, and drawTutorial then
 * runs once a frame and acts on state; in TUTORIAL_NEXT_ROW it lets startRow set up the row that
 * step names, whose kind becomes the new state. Lit buttons, waits, scripts and panels end through
 * setNextStep, which moves step on and goes back to TUTORIAL_NEXT_ROW, so the next row starts when
 * drawTutorial next meets that state and mayGoOn agrees. The button to press is shared with the
 * graphics object through tutorialButton and tutorialButtonFired.
 */
#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

// What all tutorials share: their rows one after the other, the report and the end.

namespace {

enum TutorialColumn {
    TEXT_LINE = 0,
    COLUMN_KIND = 1,
    COLUMN_TARGET_SOURCE = 2,
    COLUMN_TARGET = 3,
    COLUMN_MILLISECONDS = 6,
};

// "dialogue".
enum PointingRow { ROW_HAND = 6, ROW_LIST_MARK = 13, ROW_CORNER = 18, ROW_POINTER = 20 };
// "msg_levelup".
enum PanelRow { ROW_PANEL_TEXT = 16, ROW_PANEL_COMES = 18, ROW_PANEL_RESTS = 19 };

enum TutorialTicker { TICKER_POINTER = 10, TICKER_LIST_MARK = 12, TICKER_PANEL = 15 };
enum PanelPhase { PANEL_COMES = 0, PANEL_RESTS = 1 };

// Opacity of the black around a lit button and strength of the fade behind a panel.
constexpr float dimmed = 0.8f;
constexpr float holeSize = 1.2f;   // in sizes of the button
constexpr float holeOpening = 10;  // that much more at first
constexpr float holeClosingSpeed = 10;

// Distances in units of the art.
constexpr float cornerInset = 6;
constexpr float handFromEdge = 100;
constexpr Vec2 listMarkPlace{-100, -150};  // from the middle of the right edge
constexpr float modePictureDrop = 85;

constexpr int listMarkRow = 2;      // of the tutorial about gear
constexpr int rescueReportRow = 2;  // early, since the battle may skip rows
constexpr int artilleryTip = 4;

// The row of "lobby" with the button of the mode that a tutorial opens.
std::optional<int> modePictureOf(int tutorial) {
    switch (tutorial) {
        case TUTORIAL_HERO_BATTLE: return 36;
        case TUTORIAL_INFINITY: return 44;
        case TUTORIAL_BOSS_DUNGEON: return 38;
        case TUTORIAL_WORLD_BOSS: return 39;
        default: return std::nullopt;
    }
}

bool isInBattle() { return GameCanvas::Instance()->isInBattle(); }

// A row never outruns a reply, and the report would take the continuations of a request that is out.
bool mayGoOn() {
    // A single set entry of lobbyMenuOpening holds the row back, just as a request in flight does.
    return !NetworkManager::Instance()->isWaiting() &&
           std::ranges::none_of(UserDataManager::Instance()->lobbyMenuOpening, std::identity());
}

Vec2 centreOf(const Rect& rect) { return {rect.x + rect.width / 2, rect.y + rect.height / 2}; }

void returnToBattle(int tutorial) {
    GameManager& battle = Battle::manager();
    // This comes before the early return, so the hero gets his motions back even when no tip is
    // waiting.
    if (tutorial == TUTORIAL_ARTILLERY && battle.mainHero()) battle.mainHero()->canChangeMotion = true;
    // The flag is cleared as it is read, so one showTip opens one tip.
    if (!std::exchange(battle.showTip, false)) return;

    if (tutorial == TUTORIAL_ARTILLERY) battle.tipPicture = artilleryTip;
    battle.openTip();
}

}  // namespace

// ---- From row to row ----

void DialogueManager::setTutorial() {
    loadTable("tutorial");
    LobbyManager::Instance()->autoRepeat = false;
    graphics->tutorialMode = true;
    // -1 means that no button is lit; rows other than highlights leave it so.
    graphics->tutorialButton = -1;

    if (isInBattle() && dialogueId != TUTORIAL_FIRST_BATTLE) {
        Battle::hud().autoHero = false;
        // The units are touched only once the battle has its playerManager.
        if (Battle::manager().playerManager) Battle::units().setHeroAutoPlay(false);
    }
    prepareLobbyTutorial();
}

// Returns true in one case: startRow has found no row left at step. In every other frame it
// returns false.
bool DialogueManager::drawTutorial() {
    // Runs before the switch, so a state that changes here already counts in this frame.
    if (isInBattle()) procBattleTutorial();

    switch (state) {
        case TUTORIAL_NEXT_ROW:
            // While mayGoOn refuses, startRow isn't called and step stays, so the same row is
            // tried again in the next frame.
            if (!mayGoOn() || startRow()) break;
            reportTutorial();  // a short table has had no row for it
            return true;
        case TUTORIAL_SPOKEN:
            if (!drawDialogue()) break;
            if (isInBattle()) endBattleBox();
            state = TUTORIAL_NEXT_ROW;
            break;
        case TUTORIAL_HIGHLIGHT: drawHighlight(); break;
        case TUTORIAL_WAIT:
            stateTimer -= graphics->frameTime;
            // A wait of 0 milliseconds ends in the first frame that takes time. For a scripted
            // row, 0 means no time limit instead.
            if (stateTimer < 0) setNextStep();
            break;
        case TUTORIAL_SCRIPTED: procScriptedRow(); break;
        case TUTORIAL_PANEL: drawPanel(); break;
        default: break;
    }
    return false;
}

int DialogueManager::kindOf(int row) const { return table.getInt(row, COLUMN_KIND); }

// Clears what the row before has left, then sets up the row at step. The clearing comes before the
// check for the table's end, so it also happens when there is no row left and the result is false.
bool DialogueManager::startRow() {
    waitingForLobby = false;
    targetButton = graphics->tutorialButton = -1;
    graphics->resetTouchInfo();
    // The battle may have cut a box short.
    graphics->resetButton();
    resetFade(FADE_UNDIM, 0);
    removeFace();
    if (step >= table.rowCount()) return false;

    saveTutorialState();
    // The kind in the table is taken as the state without translation, so the table's numbers must
    // match the TUTORIAL_ states that drawTutorial handles.
    state = kindOf(step);
    targetSource = table.getInt(step, COLUMN_TARGET_SOURCE);
    if (state == TUTORIAL_HIGHLIGHT) targetButton = table.getInt(step, COLUMN_TARGET);
    // The table has milliseconds and the timer runs in seconds: 1500 becomes 1.5.
    stateTimer = static_cast<float>(table.getInt(step, COLUMN_MILLISECONDS)) / 1000;

    if (isInBattle()) {
        if (Player* const hero = Battle::manager().mainHero()) hero->setMotion(MOTION_IDLE);
        startBattleRow();
    } else {
        startLobbyRow();
    }

    // Reads state again, because the start of a battle or lobby row may already have ended the
    // row. With TUTORIAL_NEXT_ROW nothing is set up here, and the next row follows later.
    switch (state) {
        case TUTORIAL_SPOKEN: subState = PHASE_START; break;
        case TUTORIAL_HIGHLIGHT: startHighlight(); break;
        case TUTORIAL_SCRIPTED: lineText = table.getString(step, TEXT_LINE); break;
        case TUTORIAL_PANEL: startPanel(); break;
        default: break;
    }
    return true;
}

void DialogueManager::setNextStep() { goOnAfter(step); }

// Continues behind a given row, which needn't be the present one: goOnAfter(7) makes row 8 the
// next. Without a running tutorial it does nothing, so a late call can't change step.
void DialogueManager::goOnAfter(int row) {
    if (!isTutorial) return;

    step = row + 1;
    state = TUTORIAL_NEXT_ROW;
    graphics->tutorialButton = -1;
}

void DialogueManager::procScriptedRow() {
    isInBattle() ? procBattleRow() : procLobbyRow();
    // The script may have ended the row just now. Without the check on state, a timer that runs
    // out in the same frame would call setNextStep again and skip a row. A row whose time is 0 in
    // the table stops here as well and waits for its script.
    if (state != TUTORIAL_SCRIPTED || stateTimer <= 0) return;

    stateTimer -= graphics->frameTime;
    if (stateTimer <= 0) setNextStep();
}

// ---- A button is lit ----

void DialogueManager::startHighlight() {
    // In the lobby, source 0 means that the button is looked up by locateLobbyTarget. In battle,
    // or with another source, the number from the table is used as it is.
    if (targetSource == 0 && !isInBattle()) {
        const std::optional<int> target = locateLobbyTarget();
        if (!target) return release();  // nothing could end the row
        targetButton = *target;
    }
    graphics->tutorialButton = targetButton;
    // A press left over from before would otherwise end the row in its first frame, since
    // drawHighlight goes on as soon as it finds the flag set.
    graphics->tutorialButtonFired = false;
    tickers[TICKER_POINTER].reset(-1);
    setTutorialActionDuration(1);
}

// Empty unless a highlight is running; the area functions may also find nothing, and then
// drawHighlight draws nothing in that frame.
std::optional<Rect> DialogueManager::targetRect() const {
    if (!isTutorial || state != TUTORIAL_HIGHLIGHT) return std::nullopt;
    return isInBattle() ? graphics->getFixedButtonArea(targetButton) : graphics->getButtonArea(targetButton);
}

void DialogueManager::drawHighlight() {
    // Takes the press and clears it in one step. endBattleHighlight comes before setNextStep, so
    // it still sees step at the row whose button was pressed.
    if (std::exchange(graphics->tutorialButtonFired, false)) {
        graphics->resetButton();
        if (isInBattle()) endBattleHighlight();
        return setNextStep();
    }
    if (isInBattle()) procBattleHighlight();
    const std::optional<Rect> target = targetRect();
    if (!target) return;

    const KSDrawGuard guard(*graphics);
    const float scale = graphics->aniScale;
    graphics->setAniSize(1);
    drawButtonOutsideFillRect(target->x, target->y, target->width, target->height);
    const Vec2 centre = centreOf(*target);
    // A button whose centre lies left of the screen gets the hand 100 units of art inside the left
    // edge, at the button's height.
    drawPointingHand({centre.x < 0 ? handFromEdge * scale : centre.x, centre.y});

    if (!isTutorialAt(TUTORIAL_GEAR, listMarkRow)) return;
    const Vec2 rightEdge{graphics->screenWidth, graphics->screenCentre.y};
    // At an aniScale of 2 the mark stands 200 to the left of the middle of the right edge and 300
    // above it.
    graphics->drawAni(dialogueAni, rightEdge + listMarkPlace * scale, ROW_LIST_MARK,
                      &tickers[TICKER_LIST_MARK]);
}

// Darkens the screen around a hole that closes in on the button. With actionDuration at 1 the hole
// is 11.2 times the button's size and the black is invisible; at 0 it is 1.2 times the size and
// the black has its full 0.8. A button 100 wide thus starts with a hole of 1120 and ends with 120.
void DialogueManager::drawButtonOutsideFillRect(float x, float y, float w, float h) {
    const Vec2 centre = centreOf({x, y, w, h});
    const Vec2 half = Vec2{w, h} * ((holeSize + holeOpening * actionDuration) / 2);
    const Vec2 from = centre - half;
    const Vec2 to = centre + half;

    const KSDrawGuard guard(*graphics);
    graphics->reSetClip();
    graphics->setColor(0x000000);
    graphics->setAlphaF(dimmed * (1 - actionDuration));
    // While the hole is larger than the screen its edges lie outside, which gives rectangles of
    // negative size; these are left out.
    const auto fill = [&](float left, float top, float right, float bottom) {
        if (right > left && bottom > top) graphics->fillRect(left, top, right - left, bottom - top);
    };
    // The upper and lower strips take the full width and the side strips just the height of the
    // hole. They don't overlap, since the translucent black would be darker where two of them met.
    fill(0, 0, graphics->screenWidth, from.y);
    fill(0, to.y, graphics->screenWidth, graphics->screenHeight);
    fill(0, from.y, from.x, to.y);
    fill(to.x, from.y, graphics->screenWidth, to.y);

    // The art is the upper left corner. Turned over, it is mirrored both ways.
    const float inset = cornerInset * graphics->aniScale;
    for (const bool right : {false, true}) {
        for (const bool lower : {false, true}) {
            // At the lower left, flip and half turn together leave a plain vertical mirroring; at
            // the lower right, the half turn alone mirrors both ways.
            graphics->setAniFlip(right != lower);
            graphics->setAniRotate(lower ? 180 : 0);
            graphics->drawAniOneFrame(dialogueAni, right ? to.x - inset : from.x + inset,
                                      lower ? to.y - inset : from.y + inset, ROW_CORNER, 0, nullptr);
        }
    }
    // Shrinks by a share of what is left: frames of 0.02 seconds give 1, 0.8, 0.64. A frame longer
    // than 0.1 seconds would make it negative, and so the hole too small and the black too strong,
    // hence the lower bound.
    actionDuration = std::max(actionDuration * (1 - graphics->frameTime * holeClosingSpeed), 0.0f);
}

// Unlike drawPointer, this also records the place in highlightPos. Both run on the same ticker.
void DialogueManager::drawPointingHand(Vec2 place) {
    highlightPos = place;
    graphics->drawAni(dialogueAni, place, ROW_HAND, &tickers[TICKER_POINTER]);
}

void DialogueManager::drawPointer(Vec2 place) {
    graphics->drawAni(dialogueAni, place, ROW_POINTER, &tickers[TICKER_POINTER]);
}

// ---- A message over the whole screen ----

void DialogueManager::startPanel() {
    panelAni = graphics->loadAniData("msg_levelup", graphics->aniScale, true, false, true);
    // While a panel row runs, selection holds its PanelPhase.
    selection = PANEL_COMES;
    tickers[TICKER_PANEL].reset(1);
    graphics->setObjStrAllFrame(panelAni, ROW_PANEL_TEXT, 0, table.getString(step, TEXT_LINE));
    setFade(FADE_DIM, dimmed, 2);
}

void DialogueManager::drawPanel() {
    const KSDrawGuard guard(*graphics);
    const Vec2 centre = graphics->screenCentre;
    KSTicker& ticker = tickers[TICKER_PANEL];
    graphics->setAniSize(1);
    drawFade();

    if (selection == PANEL_RESTS) {
        drawAni(panelAni, centre, ROW_PANEL_RESTS, &ticker);
        // Taps are taken only in the resting phase, so the message can't be dismissed while it is
        // still coming in.
        takeTapAnywhere(&DialogueManager::doButtonNext);
    } else if (drawAni(panelAni, centre, ROW_PANEL_COMES, &ticker)) {
        selection = PANEL_RESTS;
        ticker.reset(-1);
    }

    // Drawn after the panel and in both phases, so the mode's button lies over the message from
    // the first frame.
    if (const std::optional<int> row = modePictureOf(dialogueId)) {
        const Vec2 place = centre + Vec2{0, modePictureDrop * graphics->aniScale};
        graphics->drawAniOneFrame(graphics->findAnimation("lobby"), place, *row, 0, nullptr);
    }
}

void DialogueManager::doButtonNext() {
    setNextStep();
    setFade(FADE_UNDIM, 0, 5);
}

// ---- The end ----

// A tutorial counts as done before its last rows, since these may start a battle, which ends it.
void DialogueManager::saveTutorialState() {
    const int rowsLeft = dialogueId == TUTORIAL_BASE ? 1 : 2;
    // A table of 10 rows is reported when row 8 starts, the base tutorial's when row 9 does. With
    // a single row the result is -1, and row 0 reports.
    const int reportRow = dialogueId == TUTORIAL_RESCUE ? rescueReportRow : table.rowCount() - rowsLeft;
    // The comparison is >= so that a report that couldn't go out at its row is made up for by a
    // later one; reportTutorial sees to it that it is made once.
    if (step >= reportRow && !NetworkManager::Instance()->isWaiting()) reportTutorial();
}

// The one that leads into the next stage is never done.
void DialogueManager::reportTutorial() {
    // tutorialSaved is set as it is tested, so further calls from later rows, the table's end or a
    // cancel do nothing.
    if (dialogueId == TUTORIAL_NEXT_STAGE || std::exchange(tutorialSaved, true)) return;

    UserDataManager::Instance()->setTutorialFinish(dialogueId, true);
    NetworkManager* const network = NetworkManager::Instance();
    network->SendUpdateTutorialFlagRequest(dialogueId);
    network->setPostAction(nullptr);
}

void DialogueManager::leaveTutorial(int id) {
    // This one is handled wherever the player is; the others matter only in battle.
    if (id == TUTORIAL_EVENTS) return UserDataManager::Instance()->checkTutorial(true);
    if (!isInBattle()) return;

    switch (id) {
        case TUTORIAL_FIRST_BATTLE: return Battle::hud().leaveBattle(-1);
        case TUTORIAL_RESCUE: return Battle::manager().setState(BATTLE_WON);
        default: return returnToBattle(id);
    }
}

void DialogueManager::doButtonCancelTutorial() {
    // A cancelled tutorial counts as done too, however few of its rows were shown.
    reportTutorial();
    release();
}

void DialogueManager::doButtonContinueTutorial() {
    // Sets everything up again and lets startRow begin the row at step from its start, as step
    // isn't set back here.
    setTutorial();
    state = TUTORIAL_NEXT_ROW;
}
