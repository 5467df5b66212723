/*
 * Draws the two kinds of icon through LobbyManager's item icon, and adds an empty frame for a
 * missing monster and a tap area for a reward.
 */
#include "Classes/Game/Modes/Screens/FloorIcons.h"

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

void drawFloorMonster(Vec2 place, int id, float size) {
    if (id != 0) return LobbyManager::Instance()->drawItemIcon(place, id, size, true);

    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    graphics.setAniSize(size);
    graphics.drawAniOneFrame(GameManager::Instance()->mainAni, place, COMMON_ROW_ICON_FRAMES, 0, nullptr);
}

void drawFloorReward(Vec2 place, int code, bool active, SCROLL* list) {
    LobbyManager::Instance()->drawItemIcon(place, code, 0.7f, true);

    // The tap area is a square centred on the icon: at an aniScale of 2 it measures 140 and starts
    // 70 left of and above the place.
    KSGraphics& graphics = *KSGraphics::Instance();
    const float side = 70 * graphics.aniScale;
    graphics.drawEmptyButton(
        place.x - side / 2, place.y - side / 2, side, side,
        [code](int) { LobbyManager::Instance()->doButtonShowSmallItemInfo(code); }, active, list);
}
