#pragma once

#include "engine/KSUICanvas.h"

// Conversations and tutorials, shown over the lobby and over battles.
class DialogueManager : public KSUICanvas {
public:
    static DialogueManager* Instance();

    // Starts a dialogue, or a tutorial: that one lets the player press only its own buttons.
    void init(int id, bool tutorial);
    // Closes the running dialogue or tutorial.
    void release() override;

    bool isDialogueRunning() const { return dialogueRunning; }
    bool isTutorialRunning() const { return isTutorial; }
    // The tutorial's step is done: until the next one the player may press any button.
    bool isStepComplete() const { return waitingForLobby; }
    int getDialogueId() const { return dialogueId; }

private:
    DialogueManager() = default;

    int dialogueId = 0;
    bool dialogueRunning = false;
    bool isTutorial = false;
    bool waitingForLobby = false;
};
