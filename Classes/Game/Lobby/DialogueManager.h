#pragma once

#include "engine/KSUICanvas.h"

// Conversations and tutorials, shown over the lobby and over battles.
class DialogueManager : public KSUICanvas {
public:
    static DialogueManager* Instance();

    // Closes the running dialogue or tutorial.
    void release() override;

    bool isDialogueRunning() const { return dialogueRunning; }
    bool isTutorialRunning() const { return isTutorial; }
    // The tutorial's step is done: until the next one the player may press any button.
    bool isStepComplete() const { return waitingForLobby; }

private:
    DialogueManager() = default;

    bool dialogueRunning = false;
    bool isTutorial = false;
    bool waitingForLobby = false;
};
