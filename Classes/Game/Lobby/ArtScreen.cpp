/*
 * Gives screens short calls for drawing from one animation set, named to the constructor and kept
 * in mainAni. An Art names a row and frame of that set, and the methods pass it on to graphics
 * along with a position.
 */
#include "Classes/Game/Lobby/ArtScreen.h"

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

enum ModeArt { ROW_OVERLAYS = 69, FRAME_SHADOW = 1 };

}  // namespace

ArtScreen::ArtScreen(std::string_view set)
    : account(UserDataManager::Instance()), modeAni(graphics->findAnimation("mode")) {
    mainAni = graphics->findAnimation(set);
}

// Uses the aniScale of the moment, so a result shouldn't be kept across a change of size.
float ArtScreen::scaled(float length) const { return length * graphics->aniScale; }

Vec2 ArtScreen::scaled(Vec2 way) const { return way * graphics->aniScale; }

// The text is set on the art itself, so write before drawing.
void ArtScreen::write(Art art, int object, const std::string& text) {
    graphics->setObjStr(mainAni, art.row, art.frame, object, text);
}

void ArtScreen::draw(Art art, Vec2 pos, KSTicker* ticker) {
    graphics->drawAniOneFrame(mainAni, pos, art.row, art.frame, ticker);
}

// The guard keeps the grey shader to this one piece.
void ArtScreen::drawGrey(Art art, Vec2 pos) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniShader(AniShader::Gray);
    draw(art, pos);
}

void ArtScreen::drawKey(Art art, Vec2 pos, bool active, ButtonAction action, SCROLL* list) {
    graphics->drawButton(mainAni, art.row, art.frame, art.frame, pos, std::move(action), active, list);
}

void ArtScreen::drawShadow() {
    graphics->drawAniOneFrameCenter(modeAni, ROW_OVERLAYS, FRAME_SHADOW, nullptr);
}

// Pass the position the art is drawn at, or the result won't lie on it.
Vec2 ArtScreen::placeOf(Art art, int object, Vec2 pos) const {
    return graphics->getObjPos(mainAni, art.row, art.frame, object, &pos);
}

Rect ArtScreen::areaOf(Art art, Vec2 pos) const {
    return graphics->placedArea(mainAni, art.row, art.frame, pos);
}
