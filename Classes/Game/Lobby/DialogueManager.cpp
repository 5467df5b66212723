#include "Classes/Game/Lobby/DialogueManager.h"

DialogueManager* DialogueManager::Instance() {
    static DialogueManager* const instance = new DialogueManager;
    return instance;
}
