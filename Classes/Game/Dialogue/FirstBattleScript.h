#pragma once

class DialogueManager;

// The rules of the battle that a new player fights first: three coins teach him to walk, one
// zombie to fight, and a boss to command an army. Nothing can hurt him meanwhile. They are
// keyed on the rows of the tutorial's table; a row whose unit is missing goes on.
namespace FirstBattleScript {

void startRow(DialogueManager& dialogue);
void procRow(DialogueManager& dialogue);  // in each frame of a scripted one
void endBox(const DialogueManager& dialogue);

}  // namespace FirstBattleScript
