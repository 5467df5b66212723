#include "Classes/Game/Battle/Battle.h"

// The pause and the end of a battle only dim it so far.
void InGameUI::drawGamePause() { drawFade(); }

void InGameUI::drawGameResult(bool /*won*/) { drawFade(); }

void InGameUI::drawGameHeroModeNextWave() { drawFade(); }
