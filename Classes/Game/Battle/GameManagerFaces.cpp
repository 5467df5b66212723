// Portraits, for any screen.

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "engine/drawing/KSGraphics.h"

namespace {

enum LevelObject { LEVEL_BACK = 0, LEVEL_TEXT = 1, LEVEL_RIM = 2 };

constexpr float sizeInFrame = 0.75f;

// Multiplies the size already set instead of replacing it, so factors stack: from a draw size of
// 1, a caller's 0.5 and the frame's 0.75 leave a face at 0.375. Each caller puts a KSDrawGuard in
// place first.
void setLook(KSGraphics& graphics, float size, bool grey) {
    graphics.draw.size *= size;
    if (!grey) return;

    graphics.setAniColor(100, 100, 100);
    graphics.setAlphaF(0.5f);
}

}  // namespace

// A tamed zombie fights as a zombie, but has its faces among the army's.
int GameManager::faceRowOf(const Stat& owner) {
    // The zombie row takes both the kind and an id that is not a unit's. A tamed zombie fails the
    // second test and falls through to the portraits.
    const int kind = owner.get(PLAYER_KIND);
    if (kind == KIND_ZOMBIE && getDataKind(owner.get(PLAYER_ID)) != KIND_UNIT) return COMMON_ROW_ZOMBIES;
    return kind == KIND_VEHICLE ? COMMON_ROW_VEHICLES : COMMON_ROW_PORTRAITS;
}

void GameManager::drawFace(Vec2 place, int face, float size, bool grey, bool zombie) {
    const KSDrawGuard guard(*graphics);
    setLook(*graphics, size, grey);
    if (zombie) graphics->setAniFlip(true);
    graphics->drawAniOneFrame(mainAni, place, zombie ? COMMON_ROW_ZOMBIES : COMMON_ROW_PORTRAITS, face,
                              nullptr);
}

void GameManager::drawFace(Vec2 place, const Stat* owner, float size, bool frame, bool grey) {
    if (!owner) return;

    const auto draw = [&](int row, int index) {
        graphics->drawAniOneFrame(mainAni, place, row, index, nullptr);
    };
    const KSDrawGuard guard(*graphics);
    setLook(*graphics, size, grey);
    if (frame) draw(COMMON_ROW_PICTURE_BACK, owner->get(PLAYER_GRADE));
    {
        // This guard ends before the rim is drawn, so 0.75 shrinks the face alone and the rim
        // keeps the size of the back.
        const KSDrawGuard faceGuard(*graphics);
        if (frame) graphics->draw.size *= sizeInFrame;
        draw(faceRowOf(*owner), owner->get(PLAYER_FACE));
    }
    if (!frame) return;

    draw(COMMON_ROW_PICTURE_RIM, owner->get(PLAYER_GRADE));
    // Back and rim go first and the text last, though its object number lies between theirs, so
    // that the level stands on top of both.
    for (const int object : {LEVEL_BACK, LEVEL_RIM})
        graphics->drawAniOneObj(mainAni, place, COMMON_ROW_LEVEL, 0, object, nullptr);
    graphics->drawAniOneObjInt(mainAni, place.x, place.y, COMMON_ROW_LEVEL, 0, LEVEL_TEXT,
                               owner->get(PLAYER_LEVEL), nullptr);
    draw(COMMON_ROW_PORTRAIT_STARS, owner->get(PLAYER_ENCHANT) - 1);
}
