/*
 * Stores the latest harvest and plays one of two sounds chosen by its code.
 */
#include "Classes/Game/Lobby/LobbyMain.h"

#include "Classes/Game/Data/DataKind.h"
#include "engine/KSSound.h"

void LobbyMain::doShowHarvestInfo(int code, int amount) {
    harvest = {code, amount};
    KSSound::Instance()->playEffect(code == ITEM_MATERIAL1 ? "5027.mp3" : "5028.mp3");
}
