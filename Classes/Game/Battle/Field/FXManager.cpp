/*
 * Keeps the battle's effects in a fixed pool of slots and paints the living ones in three passes.
 * Adding takes the first slot that is not alive. The pass for the lowest layer first sorts all
 * living slots into layers, and the other two passes read that sorting, so it has to run before
 * them in each frame. An effect whose paint returns true is ended there, which frees its slot.
 */
#include "Classes/Game/Battle/Field/FXManager.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "Classes/Game/Battle/Battle.h"

void FXManager::init() {
    removeAll();
    for (auto& layer : layers) layer.reserve(maxEffects);
    sharedAni = Battle::findOrLoadInQuality("hit_fx");
}

void FXManager::release() {
    removeAll();
    // The member is null afterwards, so the destructor's release does not hand over the same set
    // twice.
    KSGraphics::Instance()->freeAniData(std::exchange(sharedAni, nullptr), false);
}

void FXManager::removeAll() {
    for (FX& effect : slots) {
        if (effect.alive) effect.end();
    }
    for (auto& layer : layers) layer.clear();
}

// ---- Adding ----

FX* FXManager::addFX(int type, KSAnimationInfo* set, int row, float duration, Vec2 position, float scale,
                     bool screenSpace) {
    if (!set) set = sharedAni;
    if (set == sharedAni && row == ROW_VORTEX) type = FX_SKILL_2035;
    // Only FX_GEN_ON_SCREEN may come without a set or with a row that its set lacks.
    if (type != FX_GEN_ON_SCREEN && !(set && set->row(row))) return nullptr;

    FX* const effect = findEmtpy();
    if (effect) effect->init(type, set, row, duration, position, scale, screenSpace);
    return effect;
}

FX* FXManager::addOnce(int signedRow, KSAnimationInfo* ownSet, Vec2 position, float scale) {
    // 12 plays row 12 of the shared set, -12 row 12 of the own one. Row 0 of an own set cannot be
    // named this way.
    if (signedRow < 0 && !ownSet) return nullptr;
    return addFX(FX_NORMAL, signedRow < 0 ? ownSet : nullptr, std::abs(signedRow), FX::playOnce, position,
                 scale);
}

FX* FXManager::findEmtpy() {
    const auto free = std::ranges::find(slots, false, &FX::alive);
    return free == slots.end() ? nullptr : &*free;
}

void FXManager::checkPlayer(const Player* unit) {
    for (FX& effect : slots) {
        if (effect.owner == unit) effect.owner = nullptr;
        if (effect.genUnit == unit) effect.genUnit = nullptr;
    }
}

// ---- Drawing ----

void FXManager::downLayerFXPaint() {
    calDrawOrder();
    paintLayer(LAYER_DOWN);
}

void FXManager::paint() { paintLayer(LAYER_NORMAL); }

void FXManager::uILayerFXPaint() { paintLayer(LAYER_UI); }

void FXManager::calDrawOrder() {
    for (auto& layer : layers) layer.clear();
    for (FX& effect : slots) {
        if (!effect.alive) continue;
        // downLayer wins where both flags are set.
        layers[effect.downLayer ? LAYER_DOWN : effect.uiLayer ? LAYER_UI : LAYER_NORMAL].push_back(&effect);
    }
}

void FXManager::paintLayer(Layer layer) {
    for (FX* const effect : layers[layer]) {
        if (effect->alive && effect->paint()) effect->end();
    }
}
