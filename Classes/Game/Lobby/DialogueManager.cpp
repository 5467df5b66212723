/*
 * Holds the state of a single running dialogue or tutorial: init() starts it, and the next paint()
 * ends it and runs the post action.
 */
#include "Classes/Game/Lobby/DialogueManager.h"

#include <utility>

#include "engine/KSGraphics.h"

DialogueManager* DialogueManager::Instance() {
    static DialogueManager* const instance = new DialogueManager;
    return instance;
}

void DialogueManager::init(int id, bool tutorial) {
    dialogueId = id;
    running = true;
    isTutorial = tutorial;
    waitingForLobby = false;
    postAction = nullptr;
    if (tutorial) graphics->tutorialMode = true;
}

void DialogueManager::paint() {
    if (!running) return;
    release();
    // Taken out first and called after release(), so the action may itself start another dialogue.
    if (const auto action = std::exchange(postAction, nullptr)) action();
}

void DialogueManager::release() {
    running = isTutorial = waitingForLobby = false;
    graphics->tutorialMode = false;
}

void DialogueManager::removeFace() {}
