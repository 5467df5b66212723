#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/animation/KSTicker.h"
#include "platform/Geometry.h"

class KSGraphics;
class Player;
struct KSAnimationInfo;

// The battlefield's scenery and ground, and the camera over it, which follows, zooms and
// shakes. The map's x runs from the player's end to the enemy's.
class MapManager {
public:
    static constexpr float noReturn = -1;             // as the hold of a zoom
    enum FadeKind { FADE_STAYS = 0, FADE_ENDS = 1 };  // the latter once it is nearly clear

    MapManager();
    ~MapManager();
    MapManager(const MapManager&) = delete;
    MapManager& operator=(const MapManager&) = delete;

    // ---- Geometry ----
    void init();
    void loadMap(const std::string& name);  // as wide as the stage says
    void setMapSize(Vec2 size);
    void setMapWidth(float width, bool force);                   // without force it only grows
    void moveRightEnd(float distance) { mapWidth += distance; }  // in view: the scenery stays
    void setMapScale(float scale);
    Vec2 toScreen(Vec2 position) const { return position * zoom + worldOrigin; }
    Vec2 toMap(Vec2 place) const { return (place - worldOrigin) * (1 / zoom); }
    Vec2 canMove(Vec2 position, float dx, float dy) const;  // what the scenery allows of a move

    // ---- Camera: one of the two setMapPos a frame. They only ease toward the goal ----
    void setMapPos(const Player* hero);  // the goal that the battle's mode has
    void setMapPos(Vec2 goal);
    void placeCamera(float x);  // at once
    void setOffsets();          // after cameraPos was written
    Vec2 getHeroModePos();
    Vec2 getEscapeModePos();
    Vec2 getOnlyUnitModePos();
    void setTarget(Player* unit, bool snap);  // for two seconds
    void setTargetHold(bool hold) { targetHold = hold; }

    // A zoom of exactly 1 means the default one. It returns to that after its hold.
    void setZoom(int mode, float scale, float seconds, float hold);
    bool getZoom();  // true when one without return has just ended
    void setShake(float strength, float seconds);
    void procShake();
    // The zoom or shake that this frame of a unit or an effect asks for, if any.
    void playFrameEvent(const KSAnimationInfo* set, int row, int frame);

    // ---- Drawing ----
    void setFade(FadeKind kind, float darkness, float speed);
    void clearFade() { fadeAlpha = fadeTarget = 0; }
    void drawFade();
    void drawDownLayer();  // below the units, with the fade
    void drawUpLayer();
    void drawDownLayerForcePos(float x, float y);
    void drawUpLayerForcePos(float x, float y);
    void drawAllMap();
    void drawTiledLayer();

    KSAnimationInfo* mapAni = nullptr;
    float mapWidth = 0;
    float groundCentre = 0;  // the line on which heroes and bases stand
    float groundLine = 0;    // the ground's upper edge
    float laneTop = 0;       // units enter between these two
    float laneBottom = 0;
    Vec2 tileSize;  // of drawTiledLayer

    Vec2 cameraPos;
    Vec2 worldOrigin;  // where the map's 0, 0 lies on the screen
    Vec2 mapDrawPos;   // and the scenery's middle
    Vec2 screenOffsetZoomed;
    Player* target = nullptr;
    float followRate = 6;  // a second
    float targetTime = 0;
    float zoom = 1;
    float zoomTarget = 1;
    float defaultZoom = 0.9f;

    // Where there is no hero the player drags the map.
    Vec2 scrollPos;
    float lastTouchX = 0;
    bool scrollHold = false;
    bool touchDown = false;
    float scrollTime = 0;  // seconds until the camera follows the army again

private:
    static constexpr int maxLayers = 20;

    std::optional<Vec2> goalOfMode(const Player* hero);
    int layerCount() const;
    void drawLayers(bool upper);
    void drawTiles(int layer, float left, float width);
    void drawLayersAt(bool upper, Vec2 place);

    KSGraphics* const graphics;
    std::array<KSTicker, maxLayers> layerTickers;
    Vec2 mapSize;  // the scenery hangs on its middle
    Vec2 lastMapDrawPos;
    Vec2 screenOffset;
    float halfViewW = 0;  // half of what shows of the map
    float halfViewH = 0;
    bool targetHold = false;

    bool zoomOn = false;
    int zoomMode = 0;
    float zoomRate = 1;
    float zoomTime = 0;
    float zoomCurrent = 1;
    float zoomHold = noReturn;
    bool zoomReturn = false;

    bool shaking = false;
    float shakeTime = 0;
    float shakeStrength = 0;
    Vec2 shakeOffset;

    bool fadeOn = false;
    FadeKind fadeKind = FADE_ENDS;
    float fadeSpeed = 0;
    float fadeAlpha = 0;
    float fadeTarget = 0;
};
