#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Classes/Game/Dialogue/SpeakerFace.h"
#include "engine/files/KSExcel.h"
#include "engine/ui/KSUICanvas.h"

// Conversations and tutorials, shown over the lobby and over battles: a box at the bottom,
// the speaker's face beside it, a tap to go on. A tutorial's table has other rows between
// the spoken ones, and while it runs the player can press only the button that it lights.
class DialogueManager : public KSUICanvas {
public:
    static DialogueManager* Instance();

    // Starts a dialogue or a tutorial. In the lobby the caller of a dialogue then sets the
    // drawing layer's tutorialMode, in a battle pauseBattle.
    void init(int id, bool tutorial);
    // To be set after init(). Runs once the script is over.
    void setPostAction(std::function<void()> action) { postAction = std::move(action); }
    void paint() override;
    // Ends the running dialogue or tutorial, without its post action and without a report.
    void release() override;

    // The speaker's figure stays in the layer when nobody paints the dialogue.
    void hideFace() { speaker.hide(); }
    void removeFace() { speaker.remove(); }

    bool isDialogueRunning() const { return running; }
    bool isBoxOpen() const;  // with a line to read; the tap that goes on may have to wait
    bool locksButtonsAfterPopup(bool wereLocked) const { return running && wereLocked; }
    int getDialogueId() const { return dialogueId; }

    // ---- Tutorials ----
    // The state: the kind of the current row. One of any other kind waits for setNextStep().
    enum TutorialState {
        TUTORIAL_SPOKEN = 0,
        TUTORIAL_HIGHLIGHT = 1,
        TUTORIAL_WAIT = 2,
        TUTORIAL_SCRIPTED = 3,  // by its tutorial's rule, and at most for its time if it has one
        TUTORIAL_PANEL = 5,
        TUTORIAL_NEXT_ROW = 7,
    };
    bool isTutorialRunning() const { return isTutorial; }
    bool isTutorialRunning(int id) const { return isTutorial && dialogueId == id; }
    bool isTutorialAt(int id, int row) const { return isTutorialRunning(id) && step == row; }
    int getStep() const { return step; }  // the current row; during a spoken one, the next
    // The row waits for a screen: until the next one the player may press any button.
    bool isStepComplete() const { return waitingForLobby; }
    // The button that the row lights. Nothing in other rows, and while no screen draws it.
    std::optional<Rect> targetRect() const;

    void setNextStep();  // nothing unless a tutorial runs
    void goOnAfter(int row);
    void doNetOkUpateState() { state = TUTORIAL_NEXT_ROW; }
    void doButtonCancelTutorial();  // it counts as done
    void doButtonContinueTutorial();
    void setTutorialActionDuration(float duration) { actionDuration = duration; }

    void drawPointingHand(Vec2 place);
    void drawPointer(Vec2 place);  // at something off the screen

    // The lines, for a caller who has to fill in a number.
    KSExcel table;
    bool pauseBattle = false;  // the battle stands still
    float scriptTimer = 0;     // seconds, for the rule of a scripted row
    Vec2 highlightPos;

private:
    // What the box does, the dialogue's sub-state.
    enum Phase {
        PHASE_START = 0,
        PHASE_OPENING = 1,
        PHASE_SHOWING = 2,
        PHASE_CLOSING = 3,
        PHASE_CHANGING = 4,  // it closes, and opens for the next speaker
    };
    // Who speaks a row: columns of the table, counted from the first of them.
    enum SpeakerColumn { SPEAKER_FACE = 0, SPEAKER_SIDE = 1, SPEAKER_FIGURE = 2 };

    DialogueManager() = default;
    void startStory();
    void loadTable(const std::string& kind);
    int speakerOf(int row, SpeakerColumn column) const;

    // ---- Art ----
    void loadArt();
    void linkFace(const std::string& set);

    // ---- Lines ----
    void setSpeaker();
    void typeLetter();
    bool isLineShown() const { return shownLen == lineText.size(); }
    bool isSpoken(int row) const;
    bool playsByItself() const;
    void doButtonDialogue();

    // ---- The box ----
    void openBox();
    void setPhase(Phase phase, int plays);
    bool drawDialogue();  // true once its lines are through
    bool drawOpening();   // true once it is open
    bool drawClosing();   // true once it is closed
    void drawLine();
    bool drawSpeaker(int row, KSTicker& ticker);
    void drawTapArrow();
    void takeTapAnywhere(void (DialogueManager::*action)());
    Vec2 corner() const;
    Vec2 facePlace(int row, int frame) const;

    // ---- A tutorial's rows ----
    void setTutorial();
    bool drawTutorial();  // true once all are through
    int kindOf(int row) const;
    bool startRow();  // false when none is left
    void startHighlight();
    void drawHighlight();
    void drawButtonOutsideFillRect(float x, float y, float w, float h);
    void procScriptedRow();
    void startPanel();
    void drawPanel();
    void doButtonNext();
    void saveTutorialState();  // once it is near enough to its end
    void reportTutorial();
    void leaveTutorial(int id);

    // ---- The rules of the lobby's tutorials ----
    void prepareLobbyTutorial();
    void startLobbyRow();
    void procLobbyRow();
    std::optional<int> locateLobbyTarget() const;  // nothing: what it should point at is gone

    // ---- The rules of the battle's tutorials ----
    void procBattleTutorial();  // in each frame, before all else
    void startBattleRow();      // the state is the row's kind; a rule may go on at once
    void procBattleRow();       // in each frame of a scripted row
    void endBattleBox();        // the step is the row after it
    void procBattleHighlight();
    void endBattleHighlight();  // its target has been pressed

    std::function<void()> postAction;
    int dialogueId = 0;
    bool running = false;
    int step = 0;

    KSAnimationInfo* dialogueAni = nullptr;
    size_t faceLink = 0;  // of the set's links, the one to the speaker's face
    SpeakerFace speaker;  // for those who have a figure instead

    std::string lineText;
    size_t shownLen = 0;  // bytes typed so far

    // Of the speaker for whom the box is open.
    int boxFace = 0;
    int boxSide = 0;  // not 0: on the left

    bool isTutorial = false;
    bool tutorialSaved = false;
    bool waitingForLobby = false;
    int targetButton = -1;     // its number in the lobby, its id in a battle
    int targetSource = 0;      // 0: it is located when its row starts
    float actionDuration = 0;  // from 1 to 0 while the hole closes in on it
    KSAnimationInfo* panelAni = nullptr;
};
