#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "engine/animation/AREAINFO.h"
#include "engine/animation/KSAniObjInfo.h"

// The frame properties that the engine itself reads; the others belong to the game.
enum FrameProperty { FRAME_HOLD = 9, FRAME_SOUND = 19 };

struct FRAMEINFO {
    std::vector<KSAniObjInfo> objects;
    std::vector<AREAINFO> areas;
    std::array<int, 20> props{};
    std::vector<uint8_t> drawOrder;  // object indices, for timelines
    float startMs = 0;               // on the timeline
    float durationMs = 0;
    float endMs = 0;
};

struct KSSubAnimation {
    std::vector<FRAMEINFO> frames;
    bool timeline = false;  // interpolated by time instead of frame after frame
    int frameDelayMs = 30;
    int loopMs = 1;
    bool skip = false;
    bool isUpperLayer = false;  // maps: drawn over the units
    float parallax = 0;         // maps: 1 stays fixed to the map
};

// Settings of the objects that need more than a place: what they mean depends on
// the object's kind. Older files carry only the first three.
struct KSAniElement {
    float first = 0;   // width, end x, or font size x 50
    float second = 0;  // height or end y
    uint32_t argb = 0;

    bool hasSettings = false;
    int setting1 = 0;
    int setting2 = 0;
    int alignment = 0;  // texts: 0 centre, 1 left, 2 right

    int playLimit() const { return hasSettings ? setting1 : -1; }    // linked animations
    bool followsOffset() const { return setting1 == 0; }             // particles: moved with the map
    int stringIndex() const { return hasSettings ? setting2 : -1; }  // texts: entry of the string table
    int costume() const { return setting2; }                         // linked animations: 0 = keep
};

// One animation set: rows of frames with objects and hit areas. KSGraphics loads
// and shares the sets by name; a set without rows is a free slot.
struct KSAnimationInfo {
    // Fills the set from a file's content; lengths are multiplied by the scale. False
    // when the file has no rows or ends within them. Indices inside a frame are
    // right afterwards; those of groups, links and particles wait for KSGraphics.
    bool read(std::span<const uint8_t> content, float loadScale);

    // Null outside the set.
    const KSSubAnimation* row(int sub) const;
    const FRAMEINFO* frameAt(int sub, int frame) const;
    const KSAniObjInfo* objectAt(int sub, int frame, int object) const;
    const AREAINFO* areaAt(int sub, int frame, int area) const;
    KSAniObjInfo* objectAt(int sub, int frame, int object);

    // Outside the table an empty element.
    const KSAniElement& elementOf(const KSAniObjInfo& object) const;

    std::string name;
    float scale = 1;
    int refCount = 0;
    bool locked = false;
    bool loaded = false;
    bool skip = false;  // together with a row's own mark: the row is not drawn
    std::vector<KSSubAnimation> subs;
    std::vector<KSAniElement> elements;

    std::vector<std::string> groupNames;
    std::vector<std::string> linkNames;
    std::vector<std::string> particleNames;
    std::array<int, 20> groupSlots{};     // slots of KSGraphics, -1 for none
    std::array<int, 30> linkSlots{};      // likewise
    std::array<int, 30> particleSlots{};  // likewise
    std::set<int> formerGroupSlots;       // replaced by a skin, and kept as long as the set

    std::array<Vec2, 4> points;  // maps: 0 and 3 are the edges of the ground
    Vec2 extent;                 // its width and height
};
