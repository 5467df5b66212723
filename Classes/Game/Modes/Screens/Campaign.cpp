/*
 * Gives the campaign screens their header and stage labels; chapter and stage count from 0, so
 * chapter 1 and stage 4 read "2-5".
 */
#include "Classes/Game/Modes/Screens/Campaign.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

void Campaign::drawHeader() {
    constexpr int titleText = 90;
    LobbyManager::Instance()->drawLobbyHeader(true, KSGraphics::Instance()->getStrData(titleText));
}

std::string Campaign::stageLabel(int stage) {
    return std::to_string(UserDataManager::Instance()->get(ACCOUNT_CHAPTER) + 1) + "-" +
           std::to_string(stage + 1);
}
