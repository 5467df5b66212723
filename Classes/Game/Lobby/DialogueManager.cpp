#include "Classes/Game/Lobby/DialogueManager.h"

#include "engine/KSGraphics.h"

DialogueManager* DialogueManager::Instance() {
    static DialogueManager* const instance = new DialogueManager;
    return instance;
}

void DialogueManager::init(int id, bool tutorial) {
    dialogueId = id;
    dialogueRunning = true;
    isTutorial = tutorial;
    waitingForLobby = false;
    if (tutorial) graphics->tutorialMode = true;
}

void DialogueManager::release() {
    dialogueRunning = isTutorial = waitingForLobby = false;
    graphics->tutorialMode = false;
}
