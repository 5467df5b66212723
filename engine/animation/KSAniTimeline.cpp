/*
 * Finds the key frame of a timeline for the time played, and works out how its objects look at
 * that time. The results are written into the objects themselves, as live, livePosition and
 * liveVisible, and hold for that time and those draw settings alone. The work goes from the roots
 * down through the children, because a child builds on the finished live values of its parent.
 */
#include "engine/animation/KSAniTimeline.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/drawing/KSGraphics.h"

namespace {

class LiveValues {
public:
    LiveValues(FRAMEINFO& keyFrame, int timeMs, const KSDrawSettings& settings)
        : frame(keyFrame), draw(settings) {
        // A key frame that starts at 200 and lasts 100 is half over at 250, so part is 0.5.
        // Without a duration part stays 0, which shows the base values and avoids a division by
        // zero.
        if (frame.durationMs > 0) part = (static_cast<float>(timeMs) - frame.startMs) / frame.durationMs;
    }

    void preCalLinkedOneObj(KSAniObjInfo& object, const KSAniObjInfo* parent) {
        const AniObjectValues& base = object.base;
        const AniObjectValues& delta = object.delta;
        AniObjectValues& live = object.live;
        live.x = (base.x + part * delta.x) * draw.size;
        live.y = (base.y + part * delta.y) * draw.size;
        live.r = base.r + part * delta.r;
        live.g = base.g + part * delta.g;
        live.b = base.b + part * delta.b;
        live.alpha = std::clamp(base.alpha + part * delta.alpha, 0.0f, 1.0f);
        live.rotation = base.rotation + part * delta.rotation;
        if (draw.flip) {
            live.x = -live.x;
            // 30 degrees become 330, and 0 becomes 360, which joinParent takes for a rotation of
            // the parent; a full turn leaves the child where it was.
            live.rotation = 360 - live.rotation;
        }

        if (parent)
            joinParent(object, *parent);
        else
            placeRoot(object);
        // Comes after the object's own values are finished, since joinParent reads them. The
        // children's indices were checked on loading.
        for (uint8_t child : object.children) preCalLinkedOneObj(frame.objects[child], &object);
    }

private:
    // The size of the animation itself reaches an image when it is drawn; here it
    // weighs only the change towards the next key frame.
    void placeRoot(KSAniObjInfo& object) const {
        AniObjectValues& live = object.live;
        live.scaleX = object.base.scaleX + part * object.delta.scaleX * draw.size;
        live.scaleY = object.base.scaleY + part * object.delta.scaleY * draw.size;
        if (draw.rotation != 0) {
            turn(live, std::hypot(live.x, live.y), draw.rotation);
            live.rotation += draw.rotation;
        }
        object.livePosition = {live.x, live.y};
        object.liveVisible = object.visible;
    }

    void joinParent(KSAniObjInfo& object, const KSAniObjInfo& parent) const {
        AniObjectValues& live = object.live;
        const AniObjectValues& above = parent.live;
        live.r *= above.r;
        live.g *= above.g;
        live.b *= above.b;
        live.alpha *= above.alpha;
        live.scaleX = object.base.scaleX + part * object.delta.scaleX;
        live.scaleY = object.base.scaleY + part * object.delta.scaleY;
        if (above.scaleX != 1 || above.scaleY != 1 || above.rotation != 0) {
            // With a negative scale the sum can fall below 0, and its root would be NaN; the limit
            // puts the child at its parent's place instead.
            const float squared = live.x * live.x * above.scaleX + live.y * live.y * above.scaleY;
            turn(live, std::sqrt(std::max(squared, 0.0f)), above.rotation);
            live.scaleX *= above.scaleX;
            live.scaleY *= above.scaleY;
            live.rotation += above.rotation;
        }
        object.livePosition = Vec2{live.x, live.y} + parent.livePosition;
        object.liveVisible = object.visible && parent.liveVisible;
    }

    // Takes just the direction from live, and the distance from the caller, so that a parent's
    // scale can go in at the same time. At radius 10, a point at 10, 0 turned by 90 degrees lands
    // at 0, 10.
    static void turn(AniObjectValues& live, float radius, float degrees) {
        const float angle = std::atan2(live.y, live.x) + degrees * std::numbers::pi_v<float> / 180;
        live.x = std::cos(angle) * radius;
        live.y = std::sin(angle) * radius;
    }

    FRAMEINFO& frame;
    const KSDrawSettings& draw;
    float part = 0;  // of the way to the next key frame
};

}  // namespace

int KSAniTimeline::timeInLoop(const KSSubAnimation& row, int playedMs) {
    // The lower limit of 1 avoids a division by zero for a row without length, whose time is then
    // 0.
    return playedMs % std::max(row.loopMs, 1);
}

int KSAniTimeline::findKeyFrame(const KSSubAnimation& row, int playedMs) {
    const auto time = static_cast<float>(timeInLoop(row, playedMs));
    // Takes the first frame that ends after the time, so the frames must lie in order of time. At
    // exactly endMs the next one is already on.
    const auto found = std::ranges::find_if(row.frames, [&](const FRAMEINFO& f) { return time < f.endMs; });
    return found == row.frames.end() ? -1 : static_cast<int>(found - row.frames.begin());
}

void KSAniTimeline::preCalLinkedAllObj(FRAMEINFO& frame, int timeMs, const KSDrawSettings& draw) {
    LiveValues values(frame, timeMs, draw);
    for (KSAniObjInfo& object : frame.objects)
        if (object.parent == -1) values.preCalLinkedOneObj(object, nullptr);
}
