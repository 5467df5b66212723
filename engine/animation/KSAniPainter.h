#pragma once

#include <array>

#include "engine/animation/KSAnimationInfo.h"
#include "engine/animation/KSTicker.h"

class KSGraphics;
struct KSGid;

// Draws frames of one animation at one place. Frames and animations that an object
// links in get a painter of their own. However a file links them, one draw ends soon:
// links that lie too deep, or come after too many others, are left out.
class KSAniPainter {
public:
    // What moves by itself within a frame plays with these; without them it is left out.
    struct PartTickers {
        std::array<KSEmitterId, 10>* emitters = nullptr;
        KSTicker* linked = nullptr;  // its linked tickers
        std::array<SUBSUBANITICKER, 50>* subLinked = nullptr;
        bool linkedFrames = true;
    };

    KSAniPainter(KSGraphics& target, KSAnimationInfo& animation, Vec2 place, const PartTickers& tickers)
        : graphics(target), ani(animation), position(place), parts(tickers) {}
    // For what the other painter links in.
    KSAniPainter(KSAniPainter& around, KSAnimationInfo& animation, Vec2 place, const PartTickers& tickers);
    KSAniPainter(const KSAniPainter&) = delete;
    KSAniPainter& operator=(const KSAniPainter&) = delete;

    // The objects as the file places them.
    void drawFrame(FRAMEINFO& frame);
    void drawObject(KSAniObjInfo& object);

    // The objects of a timeline's key frame with their live values.
    void drawKeyFrame(FRAMEINFO& frame);

private:
    void drawFrameOf(const KSAniObjInfo& object);
    void drawAnimationOf(const KSAniObjInfo& object);
    void drawParticle(const KSAniObjInfo& object);

    void drawOneLinkedObj(KSAniObjInfo& object);
    void drawLiveFrameOf(const KSAniObjInfo& object);
    void drawLiveAnimationOf(const KSAniObjInfo& object);
    void drawLiveParticle(const KSAniObjInfo& object);
    void setLiveLook(const KSAniObjInfo& object);

    void drawImage(const KSAniObjInfo& object, bool timeline);
    void drawText(KSAniObjInfo& object, const AniObjectValues& values, Vec2 offset);
    void drawShape(const KSAniObjInfo& object, Vec2 offset);
    void drawFilledRect(const KSAniObjInfo& object, const AniObjectValues& values, Vec2 offset);

    KSAnimationInfo* linkOf(const KSAniObjInfo& object) const;
    void drawLinkedFrame(KSAnimationInfo& link, int index, Vec2 place, const PartTickers& tickers);
    void playLinked(KSAnimationInfo& link, const KSAniObjInfo& object, Vec2 offset);
    bool isBeingDrawn(const FRAMEINFO& frame) const;
    bool takeLink();
    KSParticleEmitter* emitterOf(const KSAniObjInfo& object, const AniObjectValues& values, Vec2 place);

    KSGraphics& graphics;
    KSAnimationInfo& ani;
    Vec2 position;
    PartTickers parts;

    // The way in through links.
    const FRAMEINFO* current = nullptr;
    const KSAniPainter* outer = nullptr;
    KSAniPainter* outermost = this;
    int depth = 0;
    int linksTaken = 0;  // the outermost counts for the whole draw
};
