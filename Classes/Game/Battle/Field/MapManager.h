#pragma once

// The battlefield's ground and the camera over it.
class MapManager {
public:
    float mapWidth = 0;
    float groundCentre = 0;  // the line on which heroes and bases stand
    float laneTop = 0;       // units enter between these two
    float laneBottom = 0;
    float zoom = 1;
    float zoomTarget = 1;
};
