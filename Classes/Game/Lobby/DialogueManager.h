#pragma once

#include <functional>
#include <string>

#include "engine/KSExcel.h"
#include "engine/KSUICanvas.h"

namespace platform {
class Skeleton;
}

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
    // Ends the running dialogue or tutorial.
    void release() override;
    void removeFace();

    bool isDialogueRunning() const { return running; }
    bool isTutorialRunning() const { return isTutorial; }
    // The tutorial's step is done: until the next one the player may press any button.
    bool isStepComplete() const { return waitingForLobby; }
    int getDialogueId() const { return dialogueId; }

    // The lines, for a caller who has to fill in a number.
    KSExcel table;
    bool pauseBattle = false;  // the battle stands still

private:
    DialogueManager() = default;

    std::function<void()> postAction;
    int dialogueId = 0;
    bool running = false;
    bool isTutorial = false;
    bool waitingForLobby = false;
    platform::Skeleton* faceNode = nullptr;  // the layer owns it
};
