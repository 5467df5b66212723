/*
 * Keeps one fixed block of vertices and cuts it into runs, each a single node. create comes first;
 * add then takes vertices from the front and opens a run where the last can't go on. hideUnused
 * ends the frame: it splits runs around staying effects, hides spare runs and rewinds the block.
 */
#include "engine/drawing/KSSpritePool.h"

#include <algorithm>
#include <iterator>

void KSSpritePool::create(int count, platform::Layer& target) {
    layer = &target;
    corners.resize(static_cast<size_t>(count) * 4);
    free = corners.data();
    end = free + corners.size();
    runs.fill(std::vector<platform::QuadRun>(count), target);
}

void KSSpritePool::startRun(const platform::Material& material, platform::ClipChange& pendingClip, int z) {
    run = runs.next();
    run->material = material;
    run->clip = std::exchange(pendingClip, {});
    run->corners = {free, 0};
    runs.showNext(z);
}

// Parts the run that goes on below and above this z.
void KSSpritePool::splitRun(int z, int runCount) {
    // The binary search needs rising z, so runs that splitting itself appends are left out.
    const auto candidates = runs.taken().first(runCount);
    const auto above = std::ranges::upper_bound(candidates, z, {}, &platform::QuadRun::zOrder);
    if (above == candidates.begin()) return;

    platform::QuadRun& whole = *std::prev(above);
    // A run from z 10 with 5 sprites has 20 vertices; at z 12 lower is 8, so two sprites stay and
    // three move to the new run.
    const size_t lower = static_cast<size_t>(z - whole.zOrder()) * 4;
    if (lower == 0 || lower >= whole.corners.size()) return;

    platform::QuadRun* upper = runs.next();
    upper->material = whole.material;
    upper->clip = {};
    upper->corners = whole.corners.subspan(lower);
    whole.corners = whole.corners.first(lower);
    runs.showNext(z);
}

void KSSpritePool::hideUnused() {
    // An effect that is paused keeps its place among the sprites.
    const int runCount = static_cast<int>(runs.taken().size());
    if (layer) layer->visitStaying([&](int z) { splitRun(z, runCount); });

    runs.hideUnused();
    free = corners.data();
    run = nullptr;
}
