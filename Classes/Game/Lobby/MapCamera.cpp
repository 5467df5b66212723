#include "Classes/Game/Lobby/MapCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/KSGraphics.h"

namespace {

constexpr float pinchUnits = 100;  // of distance between the fingers, for a zoom that is 1 larger
constexpr float panSpeed = 2;      // x the finger's way
constexpr float tapTremble = 20;   // of the distance between two fingers that tap

// Shares of the way that is left, a second.
constexpr float zoomSpeed = 2;
constexpr float glideSpeed = 3.6f;

// Along one axis. The target stays there too, or the map would spring back from it.
void stopAtEdges(float& origin, float& target, float start, float length, float screen) {
    if (origin + start + length < screen) origin = target = screen - start - length;
    if (origin + start > 0) origin = target = -start;
}

}  // namespace

void MapCamera::press(Vec2 place, int touchId) {
    if (touchId >= std::ssize(fingers)) return;
    fingers[touchId] = place;
    fingersDown = touchId + 1;
    pinched[touchId] = false;
    firstSpread = lastSpread = spread();
}

void MapCamera::move(Vec2 place, int touchId, bool steers) {
    if (touchId >= std::ssize(fingers)) return;
    if (steers && fingersDown == 1 && touchId == 0) target = target + (place - fingers[0]) * panSpeed;
    if (steers && fingersDown == 2) {  // by where the fingers were, so the zoom is one move behind them
        targetZoom = std::clamp(targetZoom + (spread() - lastSpread) / pinchUnits, farthestZoom, nearestZoom);
        lastSpread = spread();
    }
    fingers[touchId] = place;
    if (steers && fingersDown == 2 && std::abs(spread() - firstSpread) > tapTremble) pinched.fill(true);
}

void MapCamera::release(int touchId) {
    fingersDown = std::max(fingersDown - 1, 0);
    if (touchId < std::ssize(pinched) && pinched[touchId])
        KSGraphics::Instance()->tapPosition = KSGraphics::noTap;
}

float MapCamera::spread() const {
    return std::hypot(fingers[0].x - fingers[1].x, fingers[0].y - fingers[1].y);
}

void MapCamera::follow(const KSAnimationInfo* ani, int row) {
    KSGraphics& graphics = *KSGraphics::Instance();
    zoom += (targetZoom - zoom) * graphics.frameTime * zoomSpeed;
    graphics.setAniSize(zoom);

    origin = origin + (target - origin) * (graphics.frameTime * glideSpeed);
    const Rect map = graphics.placedArea(ani, row, 0, {});
    stopAtEdges(origin.x, target.x, map.x, map.width, graphics.screenWidth);
    stopAtEdges(origin.y, target.y, map.y, map.height, graphics.screenHeight);
}
