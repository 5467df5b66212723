#pragma once

#include <functional>
#include <string>

#include "Classes/Game/Dialogue/SpeakerFace.h"
#include "engine/files/KSExcel.h"
#include "engine/ui/KSUICanvas.h"

// Conversations and tutorials, shown over the lobby and over battles: a box at the bottom,
// the speaker's face beside it, a tap to go on.
class DialogueManager : public KSUICanvas {
public:
    static DialogueManager* Instance();

    // Starts a dialogue, or a tutorial: that one lets the player press only its own buttons.
    // In the lobby the caller of a dialogue then sets the drawing layer's tutorialMode, in a
    // battle pauseBattle.
    void init(int id, bool tutorial);
    // To be set after init(). Runs once the script is over.
    void setPostAction(std::function<void()> action) { postAction = std::move(action); }
    void paint() override;
    // Ends the running dialogue or tutorial, without its post action.
    void release() override;

    // The speaker's figure stays in the layer when nobody paints the dialogue.
    void hideFace() { speaker.hide(); }
    void removeFace() { speaker.remove(); }

    bool isDialogueRunning() const { return running; }
    bool isTutorialRunning() const { return isTutorial; }
    bool locksButtonsAfterPopup(bool wereLocked) const { return isTutorial || (running && wereLocked); }
    // The tutorial's step is done: until the next one the player may press any button.
    bool isStepComplete() const { return waitingForLobby; }
    int getDialogueId() const { return dialogueId; }

    // ---- For the battle, which carries out many of a tutorial's rows itself ----
    // What a tutorial's current row waits for, its state.
    enum TutorialState { TUTORIAL_HIGHLIGHT = 1, TUTORIAL_SCRIPTED = 3, TUTORIAL_NEXT_ROW = 7 };
    bool isTutorialRunning(int id) const { return isTutorial && dialogueId == id; }
    bool isTutorialAt(int id, int row) const { return isTutorialRunning(id) && step == row; }
    void setNextStep();  // nothing unless a tutorial runs
    void goOnAfter(int row);
    void drawPointingHand(Vec2 place);

    // The lines, for a caller who has to fill in a number.
    KSExcel table;
    bool pauseBattle = false;  // the battle stands still

private:
    // What the box does, the dialogue's sub-state.
    enum Phase {
        PHASE_START = 0,
        PHASE_OPENING = 1,
        PHASE_SHOWING = 2,
        PHASE_CLOSING = 3,
        PHASE_CHANGING = 4,  // it closes, and opens for the next speaker
    };

    DialogueManager() = default;
    void startStory();
    bool finishTutorial();

    // ---- Art ----
    void loadArt();
    void loadFaces();
    void linkFace(const std::string& set);

    // ---- Lines ----
    void setSpeaker();
    void typeLetter();
    bool isLineShown() const { return shownLen == lineText.size(); }
    bool playsByItself() const;
    void doButtonDialogue();

    // ---- The box ----
    void openBox();
    void setPhase(Phase phase, int plays);
    bool drawDialogue();  // true once all lines are through
    bool drawOpening();   // true once it is open
    bool drawClosing();   // true once it is closed
    void drawLine();
    bool drawSpeaker(int row, KSTicker& ticker);
    void drawTapArrow();
    Vec2 corner() const;
    Vec2 facePlace(int row, int frame) const;

    std::function<void()> postAction;
    int dialogueId = 0;
    bool running = false;
    bool isTutorial = false;
    bool waitingForLobby = false;

    KSAnimationInfo* dialogueAni = nullptr;
    KSTicker handTicker;
    size_t faceLink = 0;  // of the set's links, the one to the speaker's face
    SpeakerFace speaker;  // for those who have a figure instead

    int step = 0;  // the row after the current line
    std::string lineText;
    size_t shownLen = 0;  // bytes typed so far

    // Of the speaker for whom the box is open.
    int boxFace = 0;
    int boxSide = 0;  // not 0: on the left
};
