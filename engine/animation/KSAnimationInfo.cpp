/*
 * Loads an animation from the bytes of its file and gives access to its parts by index, with null
 * for an index out of range. One AniFile goes through the content from front to back, and each
 * read moves it on, so the calls have to keep the file's order even where a value is thrown away.
 * Links between the objects of a frame are put in order as soon as its objects are read. Image
 * groups, links and particles come out as names, and their slots stay at -1.
 */
#include "engine/animation/KSAnimationInfo.h"

#include <algorithm>
#include <utility>

#include "engine/files/ByteReader.h"

namespace {

// Reads an animation file record by record, in the file's order. Each version
// added fields, so the tests of the version stand beside what they decide.
class AniFile {
public:
    AniFile(std::span<const uint8_t> content, float loadScale) : file(content), scale(loadScale) {}

    bool read(KSAnimationInfo& ani);

private:
    void readNames(int count, size_t limit, std::vector<std::string>& names);
    KSSubAnimation readSubAnimation();
    FRAMEINFO readFrame();
    KSAniObjInfo readObject();
    void readFamily(KSAniObjInfo& object);
    void readProperties(FRAMEINFO& frame);
    AREAINFO readArea();
    KSAniElement readElement();

    float length() { return file.s16() * scale; }
    Vec2 point();

    ByteReader file;
    float scale;
    int version = 0;
};

Vec2 AniFile::point() {
    const float x = file.s32() * scale;
    const float y = file.s32() * scale;
    return {x, y};
}

bool AniFile::read(KSAnimationInfo& ani) {
    file.skip(3);
    version = file.u8();
    const int subCount = file.u8();

    if (version > 64) {
        ani.skip = file.u8() == 1;
        file.skip(4 * 4);  // a box for the editor
    }
    if (version > 65) {
        // The file holds the last two points the other way round: the third one read goes to
        // points[3].
        for (int i : {0, 1, 3, 2}) ani.points[i] = point();
        file.skip(2 * 4);  // the editor's zoom
        ani.extent = point();
    }
    if (version > 7) {
        // Names beyond the number of slots are read but not kept, so each kept name has a slot
        // with the same index.
        readNames(file.u8(), ani.groupSlots.size(), ani.groupNames);
        readNames(file.s32(), ani.linkSlots.size(), ani.linkNames);
        readNames(file.s32(), ani.particleSlots.size(), ani.particleNames);
    }
    if (version > 76) {
        std::vector<std::string> unused;
        // With a limit of 0 nothing is kept; the names are read just to get past them.
        readNames(file.u8(), 0, unused);
    }
    ani.subs.reserve(subCount);
    for (int i = 0; i < subCount && !file.failed(); ++i) ani.subs.push_back(readSubAnimation());
    if (subCount == 0 || file.failed()) return false;

    const int elementCount = file.u16();
    // A file that ends among its elements still counts as read. elementOf gives an empty element
    // for those that are missing.
    for (int i = 0; i < elementCount && !file.failed(); ++i) ani.elements.push_back(readElement());
    return true;
}

void AniFile::readNames(int count, size_t limit, std::vector<std::string>& names) {
    // A count that can't be right ends the file: each name has its length at least.
    if (count < 0 || static_cast<size_t>(count) > file.left() / 4) file.skip(file.left() + 1);

    for (int i = 0; i < count && !file.failed(); ++i) {
        std::string name = file.text();
        if (names.size() < limit) names.push_back(std::move(name));
    }
}

KSSubAnimation AniFile::readSubAnimation() {
    constexpr int defaultDelayMs = 30;

    KSSubAnimation sub;
    if (version > 54) sub.timeline = file.u8() != 0;
    if (version > 64) sub.skip = file.u8() == 1;
    if (version > 67) {
        file.skip(1);
        sub.isUpperLayer = file.u8() == 1;
        sub.parallax = file.s32() / 100.0f;
    }
    sub.frameDelayMs = std::max(0, file.s32());
    // A negative delay has become 0 by now. Both 0 and 1 turn into 30, but a timeline keeps its 0.
    if (sub.frameDelayMs == 1 || (sub.frameDelayMs == 0 && !sub.timeline)) sub.frameDelayMs = defaultDelayMs;
    file.skip(1);

    const int frameCount = file.u8();
    sub.frames.reserve(frameCount);
    for (int i = 0; i < frameCount; ++i) sub.frames.push_back(readFrame());
    return sub;
}

// Keeps indices inside the frame and gives each child one parent, so that chains end.
void checkFamilies(FRAMEINFO& frame) {
    const int count = static_cast<int>(frame.objects.size());
    std::erase_if(frame.drawOrder, [&](int index) { return index >= count; });

    for (KSAniObjInfo& object : frame.objects) {
        // Made a root, the object is still reached by the timeline, which starts at the objects
        // with parent -1 and follows their children.
        if (object.parent < 0 || object.parent >= count) object.parent = -1;
    }
    for (int i = 0; i < count; ++i) {
        std::vector<uint8_t> children;
        for (uint8_t child : frame.objects[i].children) {
            // Both sides have to agree: if objects 1 and 2 each list 3, and 3 names 2 as its
            // parent, just 2 keeps it. An object listed twice is kept once, or it would be worked
            // out twice.
            const bool isOwn = child < count && frame.objects[child].parent == i;
            if (isOwn && std::ranges::find(children, child) == children.end()) children.push_back(child);
        }
        frame.objects[i].children = std::move(children);
    }
}

FRAMEINFO AniFile::readFrame() {
    FRAMEINFO frame;
    const int objectCount = file.u8();
    frame.objects.reserve(objectCount);
    for (int i = 0; i < objectCount; ++i) frame.objects.push_back(readObject());
    // The same versions store the timeline flag of a row. Older files leave the order empty, and
    // drawFrame doesn't use it.
    if (version > 54) {
        const auto order = file.take(objectCount);
        frame.drawOrder.assign(order.begin(), order.end());
    }
    checkFamilies(frame);

    readProperties(frame);
    const int areaCount = file.u8();
    frame.areas.reserve(areaCount);
    for (int i = 0; i < areaCount; ++i) frame.areas.push_back(readArea());
    return frame;
}

KSAniObjInfo AniFile::readObject() {
    KSAniObjInfo object;
    AniObjectValues& base = object.base;
    base.x = length();
    base.y = length();
    // Keeps the group within 0 to 255, as drawImage and linkOf use it as an index without a check.
    object.group = file.u16() & 0xFF;
    object.index = file.u16();
    // The file stores the kind one higher: 255 stands for Image, 254, and 0 wraps round to 255, a
    // FilledRect.
    object.kind = static_cast<AniObjectKind>(file.u8() - 1);
    object.element = file.u16();

    // In newer files 100 is the full value of 1; in older ones the highest byte, 255, comes to
    // just under 1.
    const float colorUnit = version > 77 ? 100.0f : 256.0f;
    base.r = file.u8() / colorUnit;
    base.g = file.u8() / colorUnit;
    base.b = file.u8() / colorUnit;
    base.rotation = file.s16();

    base.scaleX = file.s16() / (version > 53 ? 100.0f : 10.0f);
    base.scaleY = version > 68 ? file.s16() / 100.0f : base.scaleX;
    const int alpha = file.s16();
    // Older files store how transparent an object is: 255 gives an alpha of 0, and 0 gives 255 /
    // 256, nearly 1.
    base.alpha = version > 70 ? alpha / 100.0f : (255 - alpha) / 256.0f;
    object.flipX = file.u8() != 0;
    object.flipY = file.u8() != 0;

    if (version > 54) readFamily(object);
    if (version > 56) object.formatText = file.text();
    if (version > 68) {
        object.rotX = file.s16();
        object.rotY = file.s16();
    }
    // These versions have one or two more bytes here, which must be passed over to stay in step
    // with what follows.
    if (version >= 70 && version <= 73) file.skip(1);
    if (version >= 72 && version <= 73) file.skip(1);
    if (version > 75) object.textStyle = file.s8();

    // Gives the object a sensible look before a timeline has worked out its live values.
    object.live = base;
    return object;
}

void AniFile::readFamily(KSAniObjInfo& object) {
    object.visible = file.u8() != 0;
    object.parent = file.s8();
    // A negative count is taken as no children.
    const auto children = file.take(std::max<int>(0, file.s8()));
    object.children.assign(children.begin(), children.end());
}

void AniFile::readProperties(FRAMEINFO& frame) {
    // Older files have fewer properties, and up to version 66 each takes one byte instead of four.
    // Those past the count keep their initial value.
    const int count = version > 74 ? 20 : version > 72 ? 15 : 10;
    for (int i = 0; i < count; ++i) frame.props[i] = version > 66 ? file.s32() : file.s8();
}

AREAINFO AniFile::readArea() {
    AREAINFO area;
    area.x1 = length();
    area.y1 = length();
    area.x2 = length();
    area.y2 = length();
    area.type = file.u8();

    const auto [left, right] = std::minmax(area.x1, area.x2);
    const auto [top, bottom] = std::minmax(area.y1, area.y2);
    const float width = right - left;
    const float height = bottom - top;
    area.rect = {left, top, width, height, left + width / 2, top + height / 2, area.type};
    // Mirrored at x 0, the right edge becomes the left one: an area from 10 to 30 goes from -30 to
    // -10, with its centre at -20.
    area.mirrored = {-right, top, width, height, -right + width / 2, top + height / 2, area.type};
    return area;
}

KSAniElement AniFile::readElement() {
    KSAniElement element;
    element.first = length();
    element.second = length();
    element.argb = static_cast<uint32_t>(file.s32());
    if (version > 73) {
        element.hasSettings = true;
        element.setting1 = file.s16();
        element.setting2 = file.s16();
        element.alignment = file.u8();
    }
    return element;
}

template <class Items>
auto* itemAt(Items& items, int index) {
    return index >= 0 && index < static_cast<int>(items.size()) ? &items[index] : nullptr;
}

}  // namespace

bool KSAnimationInfo::read(std::span<const uint8_t> content, float loadScale) {
    *this = {};
    scale = loadScale;
    // -1 means not loaded, and drawing leaves such images and links out. Reading the file doesn't
    // change the slots.
    groupSlots.fill(-1);
    linkSlots.fill(-1);
    particleSlots.fill(-1);
    return AniFile(content, loadScale).read(*this);
}

const KSSubAnimation* KSAnimationInfo::row(int sub) const { return itemAt(subs, sub); }

const FRAMEINFO* KSAnimationInfo::frameAt(int sub, int frame) const {
    const KSSubAnimation* found = row(sub);
    return found ? itemAt(found->frames, frame) : nullptr;
}

const KSAniObjInfo* KSAnimationInfo::objectAt(int sub, int frame, int object) const {
    const FRAMEINFO* found = frameAt(sub, frame);
    return found ? itemAt(found->objects, object) : nullptr;
}

KSAniObjInfo* KSAnimationInfo::objectAt(int sub, int frame, int object) {
    // The cast is allowed because this overload runs on an animation that isn't const itself.
    return const_cast<KSAniObjInfo*>(std::as_const(*this).objectAt(sub, frame, object));
}

const AREAINFO* KSAnimationInfo::areaAt(int sub, int frame, int area) const {
    const FRAMEINFO* found = frameAt(sub, frame);
    return found ? itemAt(found->areas, area) : nullptr;
}

const KSAniElement& KSAnimationInfo::elementOf(const KSAniObjInfo& object) const {
    // Shared by the objects whose element is missing, so callers get a valid reference and need no
    // test for null.
    static const KSAniElement empty;
    const KSAniElement* found = itemAt(elements, object.element);
    return found ? *found : empty;
}
