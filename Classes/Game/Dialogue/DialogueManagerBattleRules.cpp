#include "Classes/Game/Dialogue/DialogueManager.h"

// What the battle's tutorials do beyond their tables.

void DialogueManager::procBattleTutorial() {}

void DialogueManager::startBattleRow() {}

void DialogueManager::procBattleRow() {}

void DialogueManager::endBattleBox() {}

void DialogueManager::procBattleHighlight() {}

void DialogueManager::endBattleHighlight() {}
