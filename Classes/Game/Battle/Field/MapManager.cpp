/*
 * Sets up a battle's map and draws its scenery, tile by tile where a layer repeats. Loading a map
 * fixes its size, the ground and the lanes from the points of its set. Drawing then works from the
 * zoom and from mapDrawPos, which setOffsets keeps in step with the camera. The lower layers and
 * the fade are drawn first and the upper layers in a later call, so that units can be drawn
 * between them.
 */
#include "Classes/Game/Battle/Field/MapManager.h"

#include <algorithm>
#include <cmath>

#include "Classes/Game/Battle/Battle.h"
#include "engine/KSMath.h"

namespace {

// Of the points of a map's set.
constexpr int groundTopPoint = 0;
constexpr int groundBottomPoint = 3;

constexpr float fadeEnd = 0.05f;

// Heights of points count from the map's middle. Without a set they are 0, which puts the ground
// there.
float pointY(const KSAnimationInfo* set, int point) { return set ? set->points[point].y : 0; }

}  // namespace

MapManager::MapManager() : graphics(KSGraphics::Instance()) {}

MapManager::~MapManager() {
    graphics->freeAniData(mapAni, true);
    graphics->releaseAllParticleEmitter();
}

// ---- Geometry ----

void MapManager::init() {
    mapAni = nullptr;
    fadeOn = scrollHold = touchDown = false;
    followRate = 6;
    zoom = zoomRate = 1;
}

void MapManager::loadMap(const std::string& name) {
    const eBattleType type = Battle::stage().type;
    const bool framesBothSides = type == BATTLE_HERO || type == BATTLE_WORLD_BOSS;
    screenOffset = {framesBothSides ? 0 : Battle::scaled(200), Battle::scaled(-60)};
    followRate = Battle::scaled(4);
    target = nullptr;
    targetTime = 0;

    // A set has no size of its own, and the height cancels out on the screen.
    mapAni = Battle::findOrLoadInQuality(name);
    // Needs mapAni in place, because the ground's centre is worked out from the set's points.
    setMapSize({Battle::stage().mapWidth, graphics->screenHeight});
    const float laneOffset = type == BATTLE_GUILD_BOSS ? Battle::scaled(50) : 0;
    // With a height of 720 and a point at 100, the line lies at 360 + 100 = 460.
    groundLine = mapSize.y / 2 + pointY(mapAni, groundTopPoint);
    // For a guild boss the lanes lie lower, while the ground line stays.
    laneTop = groundLine + laneOffset;
    laneBottom = mapSize.y / 2 + pointY(mapAni, groundBottomPoint) + laneOffset;

    for (KSTicker& ticker : layerTickers) ticker.reset(-1);
    lastMapDrawPos = {};
    zoomOn = false;
    zoomCurrent = zoomTarget = defaultZoom = 0.9f;
    zoomRate = 1;
    // Uses the offset that setMapSize has just worked out at a scale of 1, so it has to follow
    // that call.
    cameraPos.y = groundLine + screenOffsetZoomed.y;
}

void MapManager::setMapSize(Vec2 size) {
    setMapScale(1);
    mapSize = size;
    mapWidth = size.x;
    // Midway between the ground's edges: a height of 720 with points at 100 and 200 puts them at
    // 460 and 560, and this at 510.
    groundCentre = (size.y + pointY(mapAni, groundTopPoint) + pointY(mapAni, groundBottomPoint)) / 2;
    halfViewH = std::min(halfViewH, size.y / 2);
}

void MapManager::setMapWidth(float width, bool force) {
    // Compared with mapWidth, which moveRightEnd may have changed without touching mapSize.
    if (!force && width < mapWidth) return;

    mapWidth = mapSize.x = width;
    setOffsets();
}

// The view over the map widens as the zoom shrinks: at 0.5 a half screen of 640 shows 1280 of the
// map.
void MapManager::setMapScale(float scale) {
    zoom = scale;
    screenOffsetZoomed = screenOffset * (1 / zoom);
    halfViewW = graphics->screenCentre.x / zoom;
    halfViewH = graphics->screenCentre.y / zoom;
}

// The areas in the first frame of row 0 are obstacles. The first one that the move would enter
// decides, and only the part of the move that leads into it is dropped, so a unit slides along the
// edge. Without such a frame the whole move is allowed.
Vec2 MapManager::canMove(Vec2 position, float dx, float dy) const {
    const FRAMEINFO* const frame = mapAni ? mapAni->frameAt(0, 0) : nullptr;
    if (!frame) return {dx, dy};

    const Vec2 from = position + worldOrigin - mapDrawPos;
    for (const AREAINFO& area : frame->areas) {
        if (!KSMath::isCollisionRect(from + Vec2{dx, dy}, area.rect, 1)) continue;
        const bool isBeside = from.x < area.rect.x || from.x > area.rect.x + area.rect.width;
        return isBeside ? Vec2{0, dy} : Vec2{dx, 0};
    }
    return {dx, dy};
}

// ---- Fade ----

void MapManager::setFade(FadeKind kind, float darkness, float speed) {
    fadeOn = true;
    fadeKind = kind;
    fadeTarget = darkness;
    fadeSpeed = speed;
}

void MapManager::drawFade() {
    if (!fadeOn) return;

    // Covers a share of what is left in each frame. With a frame of 0.05 s and a speed of 4 that
    // is a fifth: from 0 toward 1 it goes to 0.2, then to 0.36.
    fadeAlpha += (fadeTarget - fadeAlpha) * graphics->frameTime * fadeSpeed;
    const KSDrawGuard guard(*graphics);
    graphics->setColor(0x000000);
    graphics->setAlphaF(fadeAlpha);
    graphics->fillRect(0, 0, graphics->screenWidth, graphics->screenHeight);
    // Easing only draws near to 0, so a fade that ends is taken as clear at 0.05. One that stays
    // goes on being drawn.
    if (fadeKind == FADE_ENDS && fadeAlpha <= fadeEnd) fadeOn = false;
}

// ---- Layers: each row of the set is one ----

int MapManager::layerCount() const {
    // Rows beyond maxLayers have no ticker in layerTickers and are not drawn.
    return mapAni ? std::min(static_cast<int>(mapAni->subs.size()), maxLayers) : 0;
}

void MapManager::drawDownLayer() {
    // Particles are shifted by what the scenery has moved since the last call, so a second call in
    // the same frame shifts them by nothing.
    const Vec2 shift = mapDrawPos - lastMapDrawPos;
    graphics->setParticleOffSet(shift.x, shift.y);
    lastMapDrawPos = mapDrawPos;

    drawLayers(false);
    drawFade();
}

void MapManager::drawUpLayer() { drawLayers(true); }

void MapManager::drawLayers(bool upper) {
    graphics->reSetClip();
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(zoom);
    for (int layer = 0; layer < layerCount(); ++layer) {
        if (mapAni->subs[layer].isUpperLayer != upper) continue;

        // An area in the first frame gives the width of a tile. A layer without one is drawn once,
        // centred.
        if (const AREAINFO* const tile = mapAni->areaAt(layer, 0, 0)) {
            drawTiles(layer, tile->rect.x, tile->rect.width);
        } else {
            graphics->drawAniCenter(mapAni, layer, &layerTickers[layer]);
        }
    }
}

void MapManager::drawTiles(int layer, float left, float width) {
    const auto drawAt = [&](float x) {
        graphics->drawAni(mapAni, x, mapDrawPos.y, layer, &layerTickers[layer]);
    };
    const float step = width * zoom;
    // A step near 0 would keep the loop below from getting across the screen.
    if (step < 1) return static_cast<void>(drawAt(mapDrawPos.x));

    const float parallax = mapAni->subs[layer].parallax;
    // Exactly 1 is a case of its own: the layer moves with the map, and the remainder brings the
    // start close to the screen. Otherwise the camera's move counts times parallax - 1, so at 0.75
    // the layer shifts back by a quarter of it, and the nearer to 1, the stiller it stands.
    float x = parallax == 1 ? std::fmod(mapDrawPos.x, step) + (left - width) * zoom
                            : (cameraPos.x * (parallax - 1) + halfViewW + left) * zoom;
    // Those that end left of the screen are skipped, not walked: the file may put them anywhere.
    const float end = x + (left + width) * zoom;
    // With a step of 100 and an end at -250 it skips three tiles, and the first one drawn ends at
    // 50.
    if (end < 0) x += std::ceil(-end / step) * step;
    for (; x + left * zoom <= graphics->screenWidth; x += step) drawAt(x);
}

void MapManager::drawDownLayerForcePos(float x, float y) { drawLayersAt(false, {x, y}); }

void MapManager::drawUpLayerForcePos(float x, float y) { drawLayersAt(true, {x, y}); }

// Draws each layer once at the given place, with neither tiles nor parallax.
void MapManager::drawLayersAt(bool upper, Vec2 place) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(zoom);
    for (int layer = 0; layer < layerCount(); ++layer) {
        if (mapAni->subs[layer].isUpperLayer == upper)
            graphics->drawAni(mapAni, place, layer, &layerTickers[layer]);
    }
}

void MapManager::drawAllMap() {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(zoom);
    for (int layer = 0; layer < layerCount(); ++layer) {
        const float parallax = mapAni->subs[layer].parallax;
        // The same rule as in drawTiles: exactly 1 stays with the map, and other values make up
        // for part of the camera's move.
        const float shift = parallax == 1 ? 0 : cameraPos.x * parallax * zoom;
        graphics->drawAni(mapAni, mapDrawPos.x + shift, mapDrawPos.y, layer, &layerTickers[layer]);
    }
}

void MapManager::drawTiledLayer() {
    // The loops step by this size and would not get on with 0.
    if (tileSize.x < 1 || tileSize.y < 1) return;

    // Starts a whole tile before the remainder, so the left and top edges are covered: at 250 with
    // tiles of 100 the first lies at -50.
    const Vec2 first = {std::fmod(mapDrawPos.x, tileSize.x) - tileSize.x,
                        std::fmod(mapDrawPos.y, tileSize.y) - tileSize.y};
    for (float y = first.y; y < graphics->screenHeight + tileSize.y; y += tileSize.y) {
        for (float x = first.x; x < graphics->screenWidth + tileSize.x; x += tileSize.x) {
            graphics->drawAniOneFrame(mapAni, x, y, 0, 0, nullptr);
        }
    }
}
