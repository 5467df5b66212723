/*
 * Loads animation sets into a fixed table of slots, shares them by name and gives them up again. A
 * load reads the set, makes its name known, collects the slots of the image groups, linked sets
 * and particles it names, and then prepares each row: ticker places, references, key-frame times
 * and sounds. What a set refers to is counted as used by it, and freeing the set hands those uses
 * back. Links may form circles, so loading, freeing and locking change the set's own state before
 * they follow its links.
 */
#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSFile.h"

namespace {

constexpr AniObjectKind noKind{};  // a kind that no draw knows

// The frame's sound number is also its file name: 12 loads "12.mp3", while 0 or less means no
// sound.
void preloadSounds(const KSSubAnimation& sub) {
    for (const FRAMEINFO& frame : sub.frames) {
        const int sound = frame.props[FRAME_SOUND];
        if (sound > 0) KSSound::Instance()->loadEffect(std::to_string(sound) + ".mp3");
    }
}

// LinkedFrame objects are left as they are, so a set loaded this way can still need its linked
// sets.
void turnLinksOff(KSSubAnimation& sub) {
    for (FRAMEINFO& frame : sub.frames) {
        for (KSAniObjInfo& object : frame.objects) {
            const bool isLink =
                object.kind == AniObjectKind::Particle || object.kind == AniObjectKind::LinkedAnimation;
            if (isLink) object.kind = AniObjectKind::FilledRect;
        }
    }
}

// Gives the particles and linked animations of a row their places in the ticker.
void assignTickerSlots(KSSubAnimation& sub) {
    // Both limits come from the ticker's own types, so the numbers given out here always fit its
    // arrays.
    constexpr int emitterSlots = std::tuple_size_v<decltype(SUBANITICKER::emitters)>;
    constexpr size_t linkedTickers = KSTicker::linkedSlots;

    int emitterCount = 0;
    std::vector<std::tuple<int, int, int>> linked;
    for (FRAMEINFO& frame : sub.frames) {
        for (int i = 0; i < static_cast<int>(frame.objects.size()); ++i) {
            KSAniObjInfo& object = frame.objects[i];
            if (object.kind == AniObjectKind::Particle) {
                object.emitterSlot = emitterCount++;
                // Every particle object of the row takes a number of its own, even when it repeats
                // one from an earlier frame. Those past the last emitter draw nothing.
                if (object.emitterSlot >= emitterSlots) object.kind = noKind;
            } else if (object.kind == AniObjectKind::LinkedAnimation) {
                // One that stays at its place over several frames keeps its ticker and plays on.
                const std::tuple key(object.group, object.index, i);
                // An unknown key gives linked.size(), which is exactly the place it gets when it
                // is appended next.
                const size_t slot = std::ranges::find(linked, key) - linked.begin();
                if (slot == linked.size() && slot < linkedTickers) linked.push_back(key);
                // Once all tickers are taken, further links share the last one. If linkedSlots
                // were 4, a fifth different link would find slot 4 and get min(4, 3) = 3.
                object.linkSlot = static_cast<int>(std::min(slot, linkedTickers - 1));
            }
        }
    }
}

// Turns the particle's number in the file into its slot. An object that refers to
// nothing draws nothing from here on.
void resolveReference(const KSAnimationInfo& ani, KSAniObjInfo& object) {
    bool isValid = true;
    if (object.isImage()) {
        // Only the number is checked, not whether the group is loaded: a place that holds -1 can
        // still be filled by setAniGIDGroupID.
        isValid = object.group < static_cast<int>(ani.groupSlots.size());
    } else if (object.kind == AniObjectKind::LinkedAnimation || object.kind == AniObjectKind::LinkedFrame) {
        isValid = object.group < static_cast<int>(ani.linkSlots.size());
    } else if (object.kind == AniObjectKind::Particle) {
        const bool isNamed = object.index < static_cast<int>(ani.particleSlots.size());
        // With particleSlots {4, -1}, index 0 becomes 4 and index 1 becomes -1, which drops the
        // object. The index changes its meaning here, so this may run only once for an object.
        object.index = isNamed ? ani.particleSlots[object.index] : -1;
        isValid = object.index >= 0;
    }
    if (!isValid) object.kind = noKind;
}

// The values are matched by position, so their order must stay that of the fields in
// AniObjectValues.
AniObjectValues difference(const AniObjectValues& to, const AniObjectValues& from) {
    return {to.x - from.x,           to.y - from.y,           to.r - from.r,
            to.g - from.g,           to.b - from.b,           to.rotation - from.rotation,
            to.scaleX - from.scaleX, to.scaleY - from.scaleY, to.alpha - from.alpha};
}

}  // namespace

KSAnimationInfo* KSGraphics::loadAniData(std::string_view name, float scale, bool loadLinks, bool linksOff,
                                         bool loadGroups) {
    if (KSAnimationInfo* loaded = findAnimation(name)) return loaded;

    // The first free slot. It is still free if the file can't be read, because the set is read
    // into a local object first.
    const auto slot = std::ranges::find(animations, false, &KSAnimationInfo::loaded);
    if (slot == animations.end()) return nullptr;
    return loadAniData(*slot, name, scale, loadLinks, linksOff, loadGroups) ? &*slot : nullptr;
}

bool KSGraphics::loadAniData(KSAnimationInfo& slot, std::string_view name, float scale, bool loadLinks,
                             bool linksOff, bool loadGroups) {
    const auto content = KSFile::Instance()->loadFileFromRes(std::string(name) + ".gap", "res/Ani/");
    KSAnimationInfo ani;
    if (!content || !ani.read(*content, scale)) return false;
    ani.name = name;
    ani.loaded = true;
    ani.refCount = 1;

    // In its place before its links are loaded: they may link back to it.
    slot = std::move(ani);
    // Has to come before loadLinkedAnimations, which finds a link back by this name. Run later, it
    // would also reset the set's own SELF links, whose names differ from the set's.
    registerAnimation(slot);
    loadImageGroups(slot, loadGroups);
    if (loadLinks) loadLinkedAnimations(slot);
    loadParticles(slot);

    for (int i = 0; i < static_cast<int>(slot.subs.size()); ++i) {
        KSSubAnimation& sub = slot.subs[i];
        // Comes before the ticker places are given out, so that objects turned off use none of
        // them.
        if (linksOff) turnLinksOff(sub);
        assignTickerSlots(sub);
        for (FRAMEINFO& frame : sub.frames) {
            for (KSAniObjInfo& object : frame.objects) resolveReference(slot, object);
        }
        if (sub.timeline) calTimeLine(&slot, i);
        preloadSounds(sub);
    }

    frameTime = 0;  // the time spent loading is not played
    return true;
}

// Makes a set known by its name. Others whose link into this slot was freed before
// them must not draw it in that one's place.
void KSGraphics::registerAnimation(const KSAnimationInfo& ani) {
    // The slot number is worked out from the address, so the set must be an element of animations.
    const int slot = static_cast<int>(&ani - animations.data());
    animationSlots[ani.name] = slot;
    for (KSAnimationInfo& other : animations) {
        for (size_t i = 0; i < other.linkNames.size(); ++i) {
            if (other.linkSlots[i] == slot && other.linkNames[i] != ani.name) other.linkSlots[i] = -1;
        }
    }
}

void KSGraphics::loadImageGroups(KSAnimationInfo& ani, bool loadMissing) {
    for (size_t i = 0; i < ani.groupNames.size(); ++i) {
        const std::string& name = ani.groupNames[i];
        // Asked first because loadGID returns -1 for a group that is loaded already.
        ani.groupSlots[i] = getGIDIdx(name);
        if (ani.groupSlots[i] < 0 && loadMissing) ani.groupSlots[i] = loadGID(name, ani.scale, true);
    }
}

void KSGraphics::loadLinkedAnimations(KSAnimationInfo& ani) {
    const int own = static_cast<int>(&ani - animations.data());
    for (size_t i = 0; i < ani.linkNames.size(); ++i) {
        const std::string& name = ani.linkNames[i];
        int& linked = ani.linkSlots[i];
        // A link to the set itself is not counted as a use, whether by SELF or by its own name.
        linked = name.starts_with("SELF") ? own : findAnimationIdx(name);
        if (linked < 0) {
            // A new set starts with a refCount of 1, which stands for this link, so only the other
            // branch counts up. If loading fails, the link stays -1.
            loadAniData(name, ani.scale, true, false, true);
            linked = findAnimationIdx(name);
        } else if (linked != own) {
            ++animations[linked].refCount;
        }
    }
}

void KSGraphics::loadParticles(KSAnimationInfo& ani) {
    for (size_t i = 0; i < ani.particleNames.size(); ++i) {
        const int slot = loadParticleData(ani.particleNames[i], ani.scale);
        // A slot can come back although its file was missing, hence the look at loaded.
        ani.particleSlots[i] = slot >= 0 && particles[slot].loaded ? slot : -1;
    }
}

int KSGraphics::findAnimationIdx(std::string_view name) const { return findSlot(animationSlots, name); }

KSAnimationInfo* KSGraphics::findAnimation(std::string_view name) {
    const int slot = findAnimationIdx(name);
    return slot >= 0 ? &animations[slot] : nullptr;
}

void KSGraphics::freeAniData(KSAnimationInfo* ani, bool force) {
    // A lock holds even against force. The test of loaded also ends the walk when a link leads
    // back to a set already emptied.
    if (!ani || !ani->loaded || ani->locked) return;
    if (--ani->refCount > 0 && !force) return;

    // Emptied before its links are freed: they may link back to it.
    const KSAnimationInfo former = std::exchange(*ani, {});
    animationSlots.erase(former.name);
    for (int slot : former.groupSlots) {
        if (slot >= 0) freeGIDIdx(slot, force);
    }
    for (int slot : former.formerGroupSlots) freeGIDIdx(slot, force);
    for (int slot : former.linkSlots) {
        if (slot >= 0) freeAniData(&animations[slot], force);
    }
    for (int slot : former.particleSlots) {
        if (slot >= 0) freeParticleData(particles[slot]);
    }
}

void KSGraphics::releaseAllAnimation() {
    for (KSAnimationInfo& ani : animations) freeAniData(&ani, true);
}

void KSGraphics::lockAni(KSAnimationInfo* ani, bool lock) {
    if (!ani || !ani->loaded) return;

    ani->locked = lock;
    for (const std::string& name : ani->groupNames) setGidLock(name, lock);
    for (const std::string& name : ani->linkNames) {
        KSAnimationInfo* linked = findAnimation(name);
        // Going on only where the state differs ends the recursion when sets link to each other.
        if (linked && linked->locked != lock) lockAni(linked, lock);
    }
}

int KSGraphics::setAniGIDGroupID(KSAnimationInfo* ani, int groupIndex, std::string_view name) {
    if (!ani || groupIndex < 0 || groupIndex >= static_cast<int>(ani->groupSlots.size())) return -1;

    const int slot = getGIDIdx(name);
    // The new slot replaces the old one even when it is -1 because the name isn't loaded.
    const int former = std::exchange(ani->groupSlots[groupIndex], slot);
    // One use keeps it, however often the set goes back and forth.
    if (former >= 0 && !ani->formerGroupSlots.insert(former).second) freeGIDIdx(former, false);
    return slot;
}

float KSGraphics::getAniPlayTime(const KSAnimationInfo* ani, int sub) const {
    const KSSubAnimation* row = ani ? ani->row(sub) : nullptr;
    if (!row) return 0;

    float holds = 0;
    for (const FRAMEINFO& frame : row->frames) holds += frame.props[FRAME_HOLD];
    return holds / framePeriod;
}

void KSGraphics::calTimeLine(KSAnimationInfo* ani, int sub) {
    constexpr float longestMs = 1e9f;

    if (!ani || !ani->row(sub) || ani->row(sub)->frames.empty()) return;
    KSSubAnimation& row = ani->subs[sub];
    for (int i = 0; i < static_cast<int>(row.frames.size()); ++i) calTimeLineOneKeyFrame(ani, sub, i);
    // At least 1 ms, even if all holds are 0, and at most a length that fits an int.
    row.loopMs = static_cast<int>(std::clamp(row.frames.back().endMs, 1.0f, longestMs));
}

// Needs the end of the frame before, so frames are worked out in ascending order; after a changed
// hold the later frames need it too. With a delay of 33 ms, holds of 3 and 2 give 0 to 99 and 99
// to 165.
void KSGraphics::calTimeLineOneKeyFrame(KSAnimationInfo* ani, int sub, int frame) {
    if (!ani || !ani->frameAt(sub, frame)) return;
    KSSubAnimation& row = ani->subs[sub];
    FRAMEINFO& key = row.frames[frame];
    key.startMs = frame > 0 ? row.frames[frame - 1].endMs : 0;
    key.durationMs = static_cast<float>(row.frameDelayMs) * std::max(0, key.props[FRAME_HOLD]);
    key.endMs = key.startMs + key.durationMs;

    // The last frame is its own target, so its deltas are 0 and it stands still.
    const size_t next = std::min<size_t>(frame + 1, row.frames.size() - 1);
    const std::vector<KSAniObjInfo>& targets = row.frames[next].objects;
    // Objects are paired by their place in the frame. Those without a partner in the next frame
    // keep the delta they had.
    for (size_t i = 0; i < std::min(key.objects.size(), targets.size()); ++i) {
        key.objects[i].delta = difference(targets[i].base, key.objects[i].base);
    }
}
