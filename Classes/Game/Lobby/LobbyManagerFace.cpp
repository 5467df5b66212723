/*
 * Slides a face in from one side of the lobby and out again. setFace puts it outside the screen,
 * setFaceScene asks it to enter or leave, and drawFace, called each frame, turns that into a
 * movement that ends at rest.
 */
#include <cmath>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"

namespace {

constexpr float distanceFromSide = 230;  // in units of the art

// Parts of the way to the target, a second.
constexpr float speedIn = 8.4f;
// At 60 frames a second each frame covers 9.6 / 60 = 16% of what is left.
constexpr float speedOut = 9.6f;

// Steps that are shares of the rest only approach the target, so the last bit is jumped.
constexpr float arrival = 0.1f;

}  // namespace

// Far enough to the side from which the face comes.
float LobbyManager::faceOutside() const {
    const float half = graphics->screenCentre.x;
    return faceFromLeft ? -half : graphics->screenWidth + half;
}

void LobbyManager::setFace(int id, bool fromLeft) {
    if (id != face.id()) face.load(id);
    faceFromLeft = fromLeft;
    faceVisible = true;
    facePos = faceTarget = faceOutside();
}

void LobbyManager::setFaceScene(int scene) { faceScene = scene; }

void LobbyManager::drawFace() {
    if (!faceVisible) return;
    if (faceScene == FACE_ENTER) {
        startFace();
    } else if (faceScene == FACE_LEAVE) {
        // It leaves by the side it came from.
        faceTarget = faceOutside();
        faceSpeed = speedOut;
        faceScene = FACE_MOVING;
    } else if (faceScene == FACE_MOVING) {
        facePos += (faceTarget - facePos) * faceSpeed * graphics->frameTime;
        if (std::abs(faceTarget - facePos) <= arrival) {
            facePos = faceTarget;
            faceScene = FACE_RESTING;
        }
    }
    face.place({facePos, graphics->screenHeight});
}

void LobbyManager::startFace() {
    const float distance = distanceFromSide * graphics->aniScale;
    if (faceFromLeft) face.mirror();
    faceTarget = faceFromLeft ? distance : graphics->screenWidth - distance;
    faceSpeed = speedIn;
    faceScene = FACE_MOVING;
    // Later entrances stay silent while faceSoundPlayed is set.
    if (!faceSoundPlayed) KSSound::Instance()->playEffect("70023.mp3");
    faceSoundPlayed = true;
}

void LobbyManager::releaseFaceAni() {
    faceVisible = false;
    face.remove();
}
