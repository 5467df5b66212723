/*
 * Draws the objects of an animation frame, either with the values from the file (drawFrame) or
 * with the live values of a timeline (drawKeyFrame), which have to be worked out before the call.
 * A linked frame is drawn by a further painter chained to this one, while a linked animation goes
 * to the graphics layer together with this painter. The chain shows which frames are being drawn,
 * so that a frame can't lead back into itself, and its outermost painter counts the links of the
 * whole draw. Particles and linked animations also need the tickers handed in.
 */
#include "engine/animation/KSAniPainter.h"

#include "engine/drawing/KSGraphics.h"

namespace {

constexpr float fontUnits = 50;  // of an element for a font size of 1
constexpr int framesInIndex = 100;
constexpr int deepestLink = 16;
constexpr int mostLinks = 4500;  // of one draw: as many as the screen has sprites

int textAlign(int alignment) {
    switch (alignment) {
        case 0: return ALIGN_CENTER;
        case 1: return ALIGN_LEFT | ALIGN_VCENTER;
        case 2: return ALIGN_RIGHT | ALIGN_VCENTER;
        default: return ALIGN_LEFT | ALIGN_TOP;
    }
}

Color4F tinted(Color4F color, const AniObjectValues& values) {
    return {color.r * values.r, color.g * values.g, color.b * values.b, color.a * values.alpha};
}

}  // namespace

KSAniPainter::KSAniPainter(KSAniPainter& around, KSAnimationInfo& animation, Vec2 place,
                           const PartTickers& tickers)
    : KSAniPainter(around.graphics, animation, place, tickers) {
    outer = &around;
    // The constructor above leaves this pointing at the new painter itself; without the change
    // each linked painter would start a count of its own.
    outermost = around.outermost;
    depth = around.depth + 1;
}

// ---- As the file places them ----

void KSAniPainter::drawFrame(FRAMEINFO& frame) {
    current = &frame;
    for (KSAniObjInfo& object : frame.objects) drawObject(object);
}

void KSAniPainter::drawObject(KSAniObjInfo& object) {
    // Just the object's own flag counts here; its parents are not asked, unlike with liveVisible
    // in a key frame.
    if (!object.visible) return;

    const AniObjectValues& values = object.base;
    const Vec2 offset{values.x, values.y};
    // Texts and filled rectangles move apart with the draw size, while lines and outlines take the
    // bare offset.
    const Vec2 sizedOffset = offset * graphics.draw.size;
    switch (object.kind) {
        case AniObjectKind::Image:
        case AniObjectKind::Image2: return drawImage(object, false);
        case AniObjectKind::Text: return drawText(object, values, sizedOffset);
        case AniObjectKind::LinkedFrame: return drawFrameOf(object);
        case AniObjectKind::LinkedAnimation: return drawAnimationOf(object);
        case AniObjectKind::Particle: return drawParticle(object);
        case AniObjectKind::Line:
        case AniObjectKind::Outline: return drawShape(object, offset);
        case AniObjectKind::FilledRect: return drawFilledRect(object, values, sizedOffset);
    }
}

void KSAniPainter::drawFrameOf(const KSAniObjInfo& object) {
    KSAnimationInfo* link = linkOf(object);
    if (!link) return;

    const KSDrawGuard guard(graphics);
    KSDrawSettings& draw = graphics.draw;
    // Taken before the object's own scale goes into the size: x 10 at size 2 with scaleX 0.5 gives
    // an offset of 20, and the linked frame is drawn at size 1.
    Vec2 offset = Vec2{object.base.x, object.base.y} * draw.size;
    graphics.setAlphaF(object.base.alpha);
    // Two mirrorings cancel out. The offset below follows the combined flag, so the object's own
    // flipX also moves the linked frame to the other side.
    draw.flip = object.flipX != draw.flip;
    draw.size *= object.base.scaleX;
    if (draw.flip) offset.x = -offset.x;
    drawLinkedFrame(*link, object.index, position + offset, parts);
}

void KSAniPainter::drawAnimationOf(const KSAniObjInfo& object) {
    KSAnimationInfo* link = linkOf(object);
    if (!link) return;

    const KSDrawGuard guard(graphics);
    KSDrawSettings& draw = graphics.draw;
    const AniObjectValues& values = object.base;
    // The side depends on the mirroring around alone, as the object's own flipX joins in further
    // down. Where that has to change sides too, playLinked does it.
    const Vec2 offset = Vec2{draw.flip ? -values.x : values.x, values.y} * draw.size;
    graphics.setAlphaF(values.alpha * draw.colorF.a);
    graphics.setAniColorF(values.r, values.g, values.b);
    draw.flip = object.flipX != draw.flip;
    draw.size *= values.scaleX;
    playLinked(*link, object, offset);
}

void KSAniPainter::drawParticle(const KSAniObjInfo& object) {
    const AniObjectValues& values = object.base;
    const Vec2 place = position + Vec2{graphics.draw.flip ? -values.x : values.x, values.y};
    KSParticleEmitter* emitter = emitterOf(object, values, place);
    if (!emitter) return;

    // Those in the air go with the map, or with the animation itself.
    Vec2 shift = graphics.particleOffset;
    if (!ani.elementOf(object).followsOffset()) {
        // Read before updateParticle gets the new place, to find how far the animation has moved.
        // The emission point counts y from the bottom: on a screen 600 high, 200 stands for a y of
        // 400, so a new place at 410 adds 10 to the shift.
        const Vec2 before = emitter->system.emissionPoint;
        shift = shift + place - Vec2{before.x, graphics.screenHeight - before.y};
    }

    const float scale = values.scaleX * graphics.draw.size;
    emitter->system.scale = {scale, scale};
    graphics.updateParticle(emitter->id, graphics.frameTime, place, shift);
}

// ---- With live values ----

void KSAniPainter::drawKeyFrame(FRAMEINFO& frame) {
    current = &frame;
    // The indices are used unchecked, because checkFamilies drops those past the last object on
    // loading.
    for (uint8_t index : frame.drawOrder) drawOneLinkedObj(frame.objects[index]);
}

void KSAniPainter::drawOneLinkedObj(KSAniObjInfo& object) {
    // The particles that a hidden effect has in the air still finish.
    if (object.kind == AniObjectKind::Particle) return drawLiveParticle(object);
    if (!object.liveVisible) return;

    switch (object.kind) {
        case AniObjectKind::Image:
        case AniObjectKind::Image2: return drawImage(object, true);
        case AniObjectKind::Text: {
            // drawText sets the other three channels but not alpha, so alpha is set around the
            // call and put back for the next object.
            const float alpha = graphics.draw.colorF.a;
            graphics.setAlphaF(alpha * object.live.alpha);
            drawText(object, object.live, object.livePosition);
            return graphics.setAlphaF(alpha);
        }
        case AniObjectKind::LinkedFrame: return drawLiveFrameOf(object);
        case AniObjectKind::LinkedAnimation: return drawLiveAnimationOf(object);
        case AniObjectKind::Line:
        case AniObjectKind::Outline: return drawShape(object, object.livePosition);
        case AniObjectKind::FilledRect: return drawFilledRect(object, object.live, object.livePosition);
        case AniObjectKind::Particle: return;
    }
}

void KSAniPainter::drawLiveFrameOf(const KSAniObjInfo& object) {
    KSAnimationInfo* link = linkOf(object);
    if (!link) return;

    const KSDrawGuard guard(graphics);
    setLiveLook(object);
    graphics.setAniSize(object.live.scaleX);
    // The live position already holds size and mirroring, so neither is applied to it again.
    // Without tickers, particles and linked animations in that frame are left out, but frames that
    // it links in are still drawn.
    drawLinkedFrame(*link, object.index, position + object.livePosition, {});
}

void KSAniPainter::drawLiveAnimationOf(const KSAniObjInfo& object) {
    KSAnimationInfo* link = linkOf(object);
    if (!link) return;

    const KSDrawGuard guard(graphics);
    setLiveLook(object);
    graphics.setAniSize(graphics.draw.size * object.live.scaleX);
    graphics.setAniRotate(object.live.rotation);
    playLinked(*link, object, object.livePosition);
}

// These replace what holds for the animation around, but for the mirroring.
void KSAniPainter::setLiveLook(const KSAniObjInfo& object) {
    // Costume 0 keeps the one that the animation around wears.
    const int costume = ani.elementOf(object).costume();
    if (costume != 0) graphics.setAniCostume(costume);
    graphics.setAniFlip(object.flipX != graphics.draw.flip);
    graphics.setAlphaF(object.live.alpha);
    graphics.setAniColorF(object.live.r, object.live.g, object.live.b);
}

void KSAniPainter::drawLiveParticle(const KSAniObjInfo& object) {
    const Vec2 place = position + object.livePosition;
    KSParticleEmitter* emitter = emitterOf(object, object.live, place);
    if (!emitter) return;

    const float scale = object.live.scaleX * graphics.draw.size;
    emitter->system.scale = {scale, scale};
    // A hidden object still gets its emitter, which then adds no particles until the object shows.
    emitter->setAddParticle(object.liveVisible);
    const bool follows = ani.elementOf(object).followsOffset();
    graphics.updateParticle(emitter->id, graphics.frameTime, place,
                            follows ? graphics.particleOffset : Vec2{});
}

// ---- Both ways ----

void KSAniPainter::drawImage(const KSAniObjInfo& object, bool timeline) {
    // A slot of -1 marks an image group that has no place in graphics.groups; its images are left
    // out.
    const int slot = ani.groupSlots[object.group];
    if (slot >= 0) graphics.addVertices(graphics.groups[slot], object, position.x, position.y, timeline);
}

void KSAniPainter::drawText(KSAniObjInfo& object, const AniObjectValues& values, Vec2 offset) {
    const KSAniElement& element = ani.elementOf(object);
    const bool big = object.textStyle != 0;
    const Vec2 place = position + offset;
    const int align = textAlign(element.alignment);
    // An element 100 wide gives font size 2, or 1 at a draw size of 0.5. scaleX counts just for
    // texts with a textStyle.
    graphics.fntSetSize(element.first / fontUnits * (big ? values.scaleX : 1) * graphics.draw.size);
    graphics.setColorF(values.r, values.g, values.b);

    // A text set by the game comes first and is used up by this draw, so it must be set again for
    // the next. After it comes the string table, if the element names an entry and the table has
    // rows, and last the text from the file.
    if (!object.displayText.empty()) {
        graphics.drawString(place.x, place.y, object.displayText, align, big);
        object.displayText.clear();
    } else if (element.stringIndex() >= 0 && graphics.stringTable.rowCount() > 0) {
        graphics.drawString(place.x, place.y, graphics.getStrData(element.stringIndex()), align, big);
    } else {
        graphics.drawString(place.x, place.y, object.formatText, align, big);
    }
}

void KSAniPainter::drawShape(const KSAniObjInfo& object, Vec2 offset) {
    const KSAniElement& element = ani.elementOf(object);
    // A line starts at the object but ends at a point measured from the animation's place: at 100,
    // 100 with offset 10, 0 and element 50, 20 it runs from 110, 100 to 150, 120. For an outline
    // the element gives width and height.
    const Vec2 from = position + offset;
    graphics.setARGB(element.argb);
    if (object.kind == AniObjectKind::Line)
        graphics.drawLine(from.x, from.y, position.x + element.first, position.y + element.second, 1);
    else
        graphics.drawRect(from.x, from.y, element.first, element.second);
}

// Its colour channels are whole numbers, so anything but full white comes out dark.
void KSAniPainter::drawFilledRect(const KSAniObjInfo& object, const AniObjectValues& values, Vec2 offset) {
    const KSAniElement& element = ani.elementOf(object);
    const Vec2 place = position + offset;
    const float size = graphics.draw.size;
    const float alpha = graphics.draw.colorF.a;
    graphics.setColor(static_cast<int>(values.r), static_cast<int>(values.g), static_cast<int>(values.b));
    graphics.setAlphaF(alpha * values.alpha);
    graphics.fillRect(place.x, place.y, size * element.first, size * element.second);
    graphics.setAlphaF(alpha);
}

KSAnimationInfo* KSAniPainter::linkOf(const KSAniObjInfo& object) const {
    const int slot = ani.linkSlots[object.group];
    return slot >= 0 ? &graphics.animations[slot] : nullptr;
}

void KSAniPainter::drawLinkedFrame(KSAnimationInfo& link, int index, Vec2 place, const PartTickers& tickers) {
    // An index of 305 means frame 5 of sub-animation 3, so frames above 99 can't be linked.
    const int sub = index / framesInIndex;
    const int frame = index % framesInIndex;
    if (!parts.linkedFrames || !link.frameAt(sub, frame)) return;

    FRAMEINFO& shown = link.subs[sub].frames[frame];
    // isBeingDrawn is asked first, so that a frame turned down for leading back to itself uses up
    // none of the links.
    if (!isBeingDrawn(shown) && takeLink()) KSAniPainter(*this, link, place, tickers).drawFrame(shown);
}

// Goes from this painter outwards and compares addresses. The same frame may thus appear twice
// side by side, but not inside itself.
bool KSAniPainter::isBeingDrawn(const FRAMEINFO& frame) const {
    for (const KSAniPainter* painter = this; painter; painter = painter->outer)
        if (painter->current == &frame) return true;
    return false;
}

bool KSAniPainter::takeLink() {
    // Both numbers grow in steps of one, so a test for equality is enough. A refused link isn't
    // counted.
    if (depth == deepestLink || outermost->linksTaken == mostLinks) return false;
    ++outermost->linksTaken;
    return true;
}

void KSAniPainter::playLinked(KSAnimationInfo& link, const KSAniObjInfo& object, Vec2 offset) {
    if ((!parts.linked && !parts.subLinked) || !takeLink()) return;

    const int playLimit = ani.elementOf(object).playLimit();
    if (parts.linked) {
        SUBANITICKER& ticker = parts.linked->linked(object.linkSlot);
        // Set at each draw, since KSTicker::reset gives the linked tickers its own limit in place
        // of the element's.
        ticker.limit = playLimit;
        graphics.drawSubAni(*this, link, position + offset, object.index, ticker);
    } else {
        SUBSUBANITICKER& ticker = (*parts.subLinked)[object.linkSlot];
        ticker.limit = playLimit;
        // At this level a mirrored part also changes sides, and the art is laid out for it.
        if (object.flipX) offset.x = -offset.x;
        graphics.drawSubSubAni(*this, link, position + offset, object.index, ticker);
    }
}

KSParticleEmitter* KSAniPainter::emitterOf(const KSAniObjInfo& object, const AniObjectValues& values,
                                           Vec2 place) {
    if (!parts.emitters) return nullptr;
    // A reference into the ticker's array: the new id stored below lets the next draw find the
    // same emitter, so the effect runs on instead of starting anew.
    KSEmitterId& id = (*parts.emitters)[object.emitterSlot];
    if (KSParticleEmitter* running = graphics.findEmitter(id)) return running;

    const KSParticleData& definition = graphics.particles[object.index];
    id = graphics.addParticleEmitter(definition, place.x, place.y, 1, graphics.draw.flip);
    KSParticleEmitter* started = graphics.findEmitter(id);
    if (started) {
        // Done once, at the start. Repeated for a running emitter, it would multiply the colour
        // again at each draw and let it fade away; a later change of the object's colour therefore
        // doesn't reach it.
        started->system.startColor = tinted(started->system.startColor, values);
        started->system.finishColor = tinted(started->system.finishColor, values);
    }
    return started;
}
