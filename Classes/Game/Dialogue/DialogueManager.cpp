/*
 * Runs one script at a time: init() loads its table and art, paint() draws it frame by frame and,
 * once it is through, releases it, runs the post action and closes a tutorial. drawDialogue()
 * takes the box through its phases, from opening to showing to closing; a change of speaker closes
 * it and opens it again. The position in the table is in step, which setSpeaker() moves on as soon
 * as it has taken a line. A tutorial goes through drawTutorial() instead.
 */
#include "Classes/Game/Dialogue/DialogueManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/Utf8.h"

namespace {

// A table has a row for each line.
enum DialogueColumn { TEXT_LINE = 0, COLUMN_STORY_SPEAKER = 1, COLUMN_TUTORIAL_SPEAKER = 7 };

// The "dialogue" animation.
enum DialogueArt {
    ROW_FACE_ENTERS = 3,
    ROW_FACE = 4,
    ROW_FACE_LEAVES = 5,
    ROW_TAP_ARROW = 19,
    OBJECT_FACE = 0,
    OBJECT_LINE = 1,
};

// The left side has its own rows, 15 to 17, so the box needs no mirroring. The speaker has one set
// of rows for both sides, which drawSpeaker() flips.
struct BoxRows {
    int opening;
    int open;
    int closing;
};
constexpr BoxRows boxOnTheRight{0, 1, 2};
constexpr BoxRows boxOnTheLeft{15, 16, 17};

const BoxRows& boxRows(int side) { return side ? boxOnTheLeft : boxOnTheRight; }

constexpr float dimmed = 0.3f;
constexpr float tapDelay = 0.5f;  // seconds before the player can go on

// Distances in units of the art.
constexpr float lineMargin = 100;
constexpr float arrowFromRight = 90;
constexpr float arrowOnTheLeft = 990;
constexpr float arrowHeight = 60;

std::string faceSet(int face) { return "face" + std::to_string(face); }

// The end of the UTF-8 letter that starts here.
size_t letterEnd(const std::string& text, size_t start) {
    // Stops at the text's end at the latest, so shownLen can reach lineText.size() exactly, which
    // isLineShown() tests for. A two-byte letter that starts at 4 gives 6.
    size_t end = start + 1;
    while (end < text.size() && !platform::utf8::startsLetter(text[end])) ++end;
    return end;
}

}  // namespace

DialogueManager* DialogueManager::Instance() {
    static DialogueManager* const instance = new DialogueManager;
    return instance;
}

// ---- From its start to its end ----

void DialogueManager::init(int id, bool tutorial) {
    // Has to come before isTutorial changes, which picks the columns where the old table's faces
    // are found. It also clears postAction, so an action set before init() would be lost.
    release();  // of one that still runs
    dialogueId = id;
    running = true;
    isTutorial = tutorial;
    tutorialSaved = false;
    step = 0;
    state = TUTORIAL_NEXT_ROW;
    subState = PHASE_START;
    resetFade(FADE_UNDIM, 0);
    loadArt();
    tutorial ? setTutorial() : startStory();
}

void DialogueManager::startStory() {
    loadTable("dialogue");
    if (!GameCanvas::Instance()->isInBattle()) return;
    Player* const hero = GameManager::Instance()->mainHero();
    if (hero && hero->motion == MOTION_WALK) hero->setMotion(MOTION_IDLE);
}

void DialogueManager::paint() {
    if (!running) return;
    const bool ended = isTutorial ? drawTutorial() : drawDialogue();
    if (!ended) return;

    // It may start the next dialogue.
    const auto action = std::exchange(postAction, nullptr);
    // Kept because release() clears isTutorial, and the action may change dialogueId through
    // init().
    const bool wasTutorial = isTutorial;
    const int id = dialogueId;
    release();
    if (action) action();
    if (wasTutorial) leaveTutorial(id);
}

void DialogueManager::release() {
    // The faces are read from the table, so they go before it is released and while isTutorial
    // still fits it.
    for (int row = 0; row < table.rowCount(); ++row)
        graphics->freeAniData(graphics->findAnimation(faceSet(speakerOf(row, SPEAKER_FACE))), true);
    table.release();
    removeFace();
    // By its name: a chest or a level-up may have freed it, and its slot may hold another set by now.
    if (std::exchange(panelAni, nullptr))
        graphics->freeAniData(graphics->findAnimation("msg_levelup"), false);

    running = isTutorial = waitingForLobby = pauseBattle = false;
    graphics->tutorialMode = false;
    graphics->tutorialButton = -1;
    postAction = nullptr;
}

// With the faces of its speakers.
void DialogueManager::loadTable(const std::string& kind) {
    // Dialogue 12 in a language "en" reads "dialogue12_en".
    table.load(kind + std::to_string(dialogueId) + "_" + graphics->language(), false);
    for (int row = 0; row < table.rowCount(); ++row) {
        const int face = speakerOf(row, SPEAKER_FACE);
        if (face > 0) graphics->loadAniData(faceSet(face), graphics->aniScale, true, false, true);
    }
}

int DialogueManager::speakerOf(int row, SpeakerColumn column) const {
    // A story has face, side and figure in columns 1, 2 and 3, a tutorial in 7, 8 and 9.
    const int first = isTutorial ? COLUMN_TUTORIAL_SPEAKER : COLUMN_STORY_SPEAKER;
    return table.getInt(row, first + column);
}

// ---- Art ----

// It stays for all dialogues to come. The speaker's face is a set of its own, linked into
// the place that this one keeps for it.
void DialogueManager::loadArt() {
    if (dialogueAni) return;
    // A failed load leaves the pointer null, and the next init() tries again.
    dialogueAni = graphics->loadAniData("dialogue", graphics->aniScale, true, false, true);
    if (!dialogueAni) return;
    graphics->lockAni(dialogueAni, true);

    // The face gets a new link after the set's own, or the last slot when they are all taken: with
    // 8 slots, 3 names give link 3, and 8 names give link 7, whose name is then replaced.
    faceLink = std::min(dialogueAni->linkNames.size(), dialogueAni->linkSlots.size() - 1);
    dialogueAni->linkNames.resize(faceLink + 1);
    for (const int row : {ROW_FACE_ENTERS, ROW_FACE, ROW_FACE_LEAVES}) {
        for (int frame = 0; KSAniObjInfo* const place = dialogueAni->objectAt(row, frame, OBJECT_FACE);
             ++frame) {
            place->kind = AniObjectKind::LinkedFrame;
            place->group = static_cast<int>(faceLink);
            place->index = 0;
        }
    }
    // No line shows for a moment as the art's own text.
    for (const BoxRows& box : {boxOnTheRight, boxOnTheLeft})
        graphics->setObjStrAllFrame(dialogueAni, box.open, OBJECT_LINE, " ");
}

void DialogueManager::linkFace(const std::string& set) {
    if (!dialogueAni) return;
    dialogueAni->linkNames[faceLink] = set;
    dialogueAni->linkSlots[faceLink] = graphics->findAnimationIdx(set);
}

// ---- Lines ----

void DialogueManager::setSpeaker() {
    lineText = table.getString(step, TEXT_LINE);
    shownLen = 0;

    const int face = speakerOf(step, SPEAKER_FACE);
    const int figure = speakerOf(step, SPEAKER_FIGURE);
    // From here on step is the row after the line shown; doButtonDialogue() looks at it to choose
    // what follows.
    ++step;
    linkFace(face ? faceSet(face) : "");
    // A face wins over a figure. A figure that speaks again is kept, not loaded anew.
    if (face) {
        speaker.remove();
    } else if (figure != speaker.id()) {
        speaker.load(figure);
        if (boxSide) speaker.mirror();
    }
}

void DialogueManager::typeLetter() {
    if (!isLineShown()) shownLen = letterEnd(lineText, shownLen);
}

bool DialogueManager::isSpoken(int row) const {
    return row < table.rowCount() && (!isTutorial || kindOf(row) == TUTORIAL_SPOKEN);
}

bool DialogueManager::playsByItself() const {
    return LobbyManager::Instance()->autoRepeat ||
           (GameCanvas::Instance()->isInBattle() && InGameUI::Instance()->autoHero);
}

void DialogueManager::doButtonDialogue() {
    if (isTutorial && isLineShown()) saveTutorialState();

    // The first tap completes a line that is still being typed; the next one goes on.
    if (!isLineShown()) {
        shownLen = lineText.size();
    } else if (!isSpoken(step)) {
        setPhase(PHASE_CLOSING, 1);
        // Rows with a figure have face 0, so the box stays open from one to the next, on the side
        // where it opened.
        setFade(FADE_UNDIM, 0, 5);
    } else if (speakerOf(step, SPEAKER_FACE) == boxFace) {
        setSpeaker();
    } else {
        // The step still points at the new speaker's row, which openBox() takes once the old one
        // has left.
        setPhase(PHASE_CHANGING, 1);
    }

    LobbyManager* const lobby = LobbyManager::Instance();
    if (lobby->autoRepeat) lobby->autoRepeatArmed = true;
}

// ---- The box ----

bool DialogueManager::isBoxOpen() const {
    return running && subState == PHASE_SHOWING && (!isTutorial || state == TUTORIAL_SPOKEN);
}

void DialogueManager::openBox() {
    // Both are read before setSpeaker(), which moves step on and mirrors a figure by boxSide.
    boxFace = speakerOf(step, SPEAKER_FACE);
    boxSide = speakerOf(step, SPEAKER_SIDE);
    setSpeaker();
    setPhase(PHASE_OPENING, 1);
}

// Restarts the box and the speaker together: one play for a movement that has to end, -1 for the
// open box, which stays until the player goes on.
void DialogueManager::setPhase(Phase phase, int plays) {
    subState = phase;
    tickers[0].reset(plays);
    tickers[1].reset(plays);
}

bool DialogueManager::drawDialogue() {
    // A table without rows ends at once, and paint() still runs the post action.
    if (table.rowCount() == 0) return true;

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1);
    graphics->fntSetLineWidth(graphics->screenWidth + lineMargin * graphics->aniScale);
    if (subState != PHASE_START) drawFade();

    switch (subState) {
        case PHASE_START:
            setFade(FADE_DIM, dimmed, 1);
            openBox();
            break;
        case PHASE_OPENING:
            if (!drawOpening()) break;
            setPhase(PHASE_SHOWING, -1);
            graphics->resetTouchInfo();
            // drawLine() counts it down. A further line in the same open box doesn't set it again,
            // so a tap can follow at once.
            stateTimer = tapDelay;
            break;
        case PHASE_SHOWING: drawLine(); break;
        case PHASE_CLOSING: return drawClosing();
        case PHASE_CHANGING:
            if (drawClosing()) openBox();
            break;
    }
    return false;
}

Vec2 DialogueManager::corner() const { return {boxSide ? 0 : graphics->screenWidth, graphics->screenHeight}; }

bool DialogueManager::drawOpening() {
    const bool entered = drawSpeaker(ROW_FACE_ENTERS, tickers[1]);
    drawAni(dialogueAni, corner(), boxRows(boxSide).opening, &tickers[0]);
    return entered;
}

bool DialogueManager::drawClosing() {
    // The tickers have changed places against drawOpening(), which makes no difference: setPhase()
    // has restarted both alike.
    drawAni(dialogueAni, corner(), boxRows(boxSide).closing, &tickers[1]);
    return drawSpeaker(ROW_FACE_LEAVES, tickers[0]);
}

void DialogueManager::drawLine() {
    typeLetter();
    const int box = boxRows(boxSide).open;
    graphics->setObjStr(dialogueAni, box, 0, OBJECT_LINE, lineText.substr(0, shownLen));
    drawSpeaker(ROW_FACE, tickers[1]);
    drawAni(dialogueAni, corner(), box, &tickers[0]);

    stateTimer -= graphics->frameTime;
    if (stateTimer < 0) drawTapArrow();
    // Goes on with the last letter, without waiting for tapDelay.
    if (isLineShown() && playsByItself()) doButtonDialogue();
}

// The art is for a speaker on the right, true once it has played. A figure stands where
// the art has the face.
bool DialogueManager::drawSpeaker(int row, KSTicker& ticker) {
    graphics->setAniFlip(boxSide != 0);
    const bool ended = drawAni(dialogueAni, corner(), row, &ticker);
    graphics->setAniFlip(false);

    // Comes after the drawing, as a row with a timeline gives the face's live position.
    speaker.place(corner() + facePlace(row, ticker.main.frame));
    return ended;
}

Vec2 DialogueManager::facePlace(int row, int frame) const {
    const KSAniObjInfo* const face = dialogueAni ? dialogueAni->objectAt(row, frame, OBJECT_FACE) : nullptr;
    if (!face) return {};
    if (dialogueAni->row(row)->timeline) return face->livePosition;
    // The stored place is for a speaker on the right: an x of -120 becomes 120 on the left.
    return {boxSide ? -face->base.x : face->base.x, face->base.y};
}

void DialogueManager::drawTapArrow() {
    const float scale = graphics->aniScale;
    // At scale 0.5 and a width of 1000 the arrow stands at 955 for a speaker on the right and at
    // 495 for one on the left.
    const float x = boxSide ? arrowOnTheLeft * scale : graphics->screenWidth - arrowFromRight * scale;
    takeTapAnywhere(&DialogueManager::doButtonDialogue);
    drawAni(dialogueAni, x, graphics->screenHeight - arrowHeight * scale, ROW_TAP_ARROW, &tickers[19]);
}

// The whole screen takes the tap, and nothing beneath the dialogue does.
void DialogueManager::takeTapAnywhere(void (DialogueManager::*action)()) {
    graphics->resetButton();
    graphics->drawEmptyButton(
        0, 0, graphics->screenWidth, graphics->screenHeight, [this, action](int) { (this->*action)(); }, true,
        nullptr, 1);
}
