/*
 * Finds objects, images, areas and frame properties in an animation set by row, frame and index,
 * and changes a few of them in place. The lookups treat a null set like a missing entry, so
 * callers need no check of their own. Functions that return a number for a position or length
 * multiply it by draw.size, while those that return a pointer hand out the stored, unscaled data.
 * Images take one more step, from the group number in the set to a slot in groups.
 */
#include <algorithm>

#include "engine/drawing/KSGraphics.h"

namespace {

// The member pointer lets the four area getters share one rule for a missing area, which gives -1
// and not 0, as a missing object does.
float lengthOf(const AREAINFO* area, float _HitRectF::* length, float size) {
    return area ? area->rect.*length * size : -1;
}

void scaleRect(_HitRectF& rect, float scale) {
    for (float* value : {&rect.x, &rect.y, &rect.width, &rect.height, &rect.centerX, &rect.centerY})
        *value *= scale;
}

}  // namespace

// ---- Objects ----

float KSGraphics::getObjX(const KSAnimationInfo* ani, int sub, int frame, int object) const {
    // A missing object gives 0, the same as one at the set's origin, so getObjPos then yields the
    // origin itself.
    const KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    return found ? found->base.x * draw.size : 0;
}

float KSGraphics::getObjY(const KSAnimationInfo* ani, int sub, int frame, int object) const {
    const KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    return found ? found->base.y * draw.size : 0;
}

Vec2 KSGraphics::getObjPos(const KSAnimationInfo* ani, int sub, int frame, int object,
                           const Vec2* origin) const {
    // Object offsets are already scaled by draw.size, but the origin is added as it comes and must
    // be in screen units.
    return (origin ? *origin : screenCentre) +
           Vec2{getObjX(ani, sub, frame, object), getObjY(ani, sub, frame, object)};
}

// Negative numbers and an image past the end give null; the slot itself must be below the number
// of groups, as it is used as an index before any upper check.
const KSImage* KSGraphics::imageAt(int slot, int image) const {
    if (slot < 0 || image < 0 || image >= std::ssize(groups[slot].images)) return nullptr;
    return &groups[slot].images[image];
}

const KSImage* KSGraphics::getImage(const KSAnimationInfo* ani, int sub, int frame, int object) {
    const KSAniObjInfo* found = ani ? ani->objectAt(sub, frame, object) : nullptr;
    // An object's group is an index into the set's own groupSlots, and only the value there is a
    // slot in groups. With groupSlots {5, 9}, an object of group 1 takes its image from groups[9].
    return found && found->isImage() ? imageAt(ani->groupSlots[found->group], found->index) : nullptr;
}

const KSImage* KSGraphics::getImage(std::string_view groupName, int image) {
    return imageAt(findGID(groupName), image);
}

void KSGraphics::changeImageOneAnimation(KSAnimationInfo* ani, int sub, int fromGroup, int toGroup,
                                         int fromImage, int toImage) {
    // Only the new group is checked, since getImage indexes groupSlots with it unchecked. An image
    // number past the end is stored, and imageAt answers null for it later.
    if (!ani || !ani->row(sub) || toGroup < 0 || toGroup >= std::ssize(ani->groupSlots)) return;
    for (FRAMEINFO& frame : ani->subs[sub].frames)
        for (KSAniObjInfo& object : frame.objects) {
            if (object.kind != AniObjectKind::Image) continue;
            // Both numbers must match, so other images of the same group stay as they are.
            if (object.group != fromGroup || object.index != fromImage) continue;
            object.group = toGroup;
            object.index = toImage;
        }
}

void KSGraphics::changeImageOneAnimationByObjIdx(KSAnimationInfo* ani, int sub, int object, int image) {
    if (!ani || !ani->row(sub)) return;
    for (size_t frame = 0; frame < ani->subs[sub].frames.size(); ++frame) {
        KSAniObjInfo* found = ani->objectAt(sub, static_cast<int>(frame), object);
        // Changes the image number but keeps the group, so the number counts within the group each
        // frame's object already has. Frames without an image at this index are passed over.
        if (found && found->isImage()) found->index = image;
    }
}

// ---- Areas ----

const AREAINFO* KSGraphics::getArea(const KSAnimationInfo* ani, int sub, int frame, int area) const {
    return ani ? ani->areaAt(sub, frame, area) : nullptr;
}

float KSGraphics::getAreaX(const KSAnimationInfo* ani, int sub, int frame, int area) const {
    return lengthOf(getArea(ani, sub, frame, area), &_HitRectF::x, draw.size);
}

float KSGraphics::getAreaY(const KSAnimationInfo* ani, int sub, int frame, int area) const {
    return lengthOf(getArea(ani, sub, frame, area), &_HitRectF::y, draw.size);
}

float KSGraphics::getAreaW(const KSAnimationInfo* ani, int sub, int frame, int area) const {
    return lengthOf(getArea(ani, sub, frame, area), &_HitRectF::width, draw.size);
}

float KSGraphics::getAreaH(const KSAnimationInfo* ani, int sub, int frame, int area) const {
    return lengthOf(getArea(ani, sub, frame, area), &_HitRectF::height, draw.size);
}

const AREAINFO* KSGraphics::getAreaByType(const KSAnimationInfo* ani, int sub, int frame, int type) const {
    const FRAMEINFO* found = ani ? ani->frameAt(sub, frame) : nullptr;
    if (!found) return nullptr;
    // The first area of the type wins when a frame has several. The pointer leads into the frame's
    // own list and holds only while that list is unchanged.
    const auto area = std::ranges::find(found->areas, type, &AREAINFO::type);
    return area == found->areas.end() ? nullptr : &*area;
}

const _HitRectF* KSGraphics::getHitRect(const KSAnimationInfo* ani, int sub, int frame, int type,
                                        bool flipped) const {
    const AREAINFO* area = getAreaByType(ani, sub, frame, type);
    if (!area) return nullptr;
    return flipped ? &area->mirrored : &area->rect;
}

const _HitRectF* KSGraphics::getHitRectByIdx(const KSAnimationInfo* ani, int sub, int frame, int area) const {
    const AREAINFO* found = getArea(ani, sub, frame, area);
    if (!found) return nullptr;
    // Takes the side from the current draw.flip, where getHitRect lets the caller choose it.
    return draw.flip ? &found->mirrored : &found->rect;
}

// Scales the rectangle, its mirrored twin and the corners together, so that they keep describing
// the same area. It works in place, so calls add up: a width of 10 scaled by 2 twice becomes 40.
void KSGraphics::setAreaByScale(AREAINFO& area, float scale) {
    scaleRect(area.rect, scale);
    scaleRect(area.mirrored, scale);
    for (float* corner : {&area.x1, &area.y1, &area.x2, &area.y2}) *corner *= scale;
}

// ---- Frames and alignment ----

int KSGraphics::getFrameInfo(const KSAnimationInfo* ani, int sub, int frame, int property) const {
    const FRAMEINFO* found = ani ? ani->frameAt(sub, frame) : nullptr;
    // A missing frame and a property out of range both give 0, which a stored property may hold as
    // well.
    if (!found || property < 0 || property >= std::ssize(found->props)) return 0;
    return found->props[property];
}

// The low four bits hold the horizontal choice and the bits above them the vertical one, so one
// value carries both. A width of 100 gives 50 for the centre, 100 for the right and 0 otherwise.
float KSGraphics::GetHorAlign(float width, int align) {
    switch (align & 0xF) {
        case ALIGN_HCENTER: return width / 2;
        case ALIGN_RIGHT: return width;
        default: return 0;
    }
}

float KSGraphics::GetVerAlign(float height, int align) {
    // Every bit above the low four takes part in the comparison, so a further flag set there would
    // match neither case and give 0.
    switch (align & ~0xF) {
        case ALIGN_VCENTER: return height / 2;
        case ALIGN_BOTTOM: return height;
        default: return 0;
    }
}
