/*
 * Sets up a buffer with four corners for each quad and opens runs into it, each with one material.
 */
#include "engine/KSSpritePool.h"

void KSSpritePool::create(int count, platform::Layer& layer) {
    corners.resize(static_cast<size_t>(count) * 4);
    free = corners.data();
    end = free + corners.size();
    runs.fill(std::vector<platform::QuadRun>(count), layer);
}

void KSSpritePool::startRun(const platform::Material& material, platform::ClipChange& pendingClip, int z) {
    run = runs.next();
    run->material = material;
    // The exchange empties the pending change, so the next run doesn't repeat it.
    run->clip = std::exchange(pendingClip, {});
    run->corners = {free, 0};
    runs.showNext(z);
}

void KSSpritePool::hideUnused() {
    runs.hideUnused();
    free = corners.data();
    run = nullptr;
}
