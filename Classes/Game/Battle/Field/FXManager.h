#pragma once

#include <array>
#include <vector>

#include "Classes/Game/Battle/Field/FX.h"

// The effects of one battle, in three layers. Adding one gives null when all 200 are in
// use or its row is missing; the caller goes on without it.
class FXManager {
public:
    static constexpr int maxEffects = 200;

    // Rows of the shared set.
    enum Row {
        ROW_MINE_BLAST = 10,
        ROW_WAVE_BLAST = 21,
        ROW_HEAL = 26,
        ROW_SHELL = 33,
        ROW_EXPLOSION = 34,
        ROW_BASE_BLAST = 47,
        ROW_VORTEX = 63,
        ROW_ICE_FORMS = 72,
        ROW_ICE = 73,
        ROW_ICE_BREAKS = 74,
    };

    ~FXManager() { release(); }
    void init();
    void release();
    void removeAll();

    // Without a set it is of the shared one.
    FX* addFX(int type, KSAnimationInfo* set, int row, float duration, Vec2 position, float scale,
              bool screenSpace = false);
    // Played once on the map. As frames name it: below 0 a row of the own set.
    FX* addOnce(int signedRow, KSAnimationInfo* ownSet, Vec2 position, float scale);
    FX* findEmtpy();
    void checkPlayer(const Player* unit);  // it leaves the field

    // A frame, in this order.
    void downLayerFXPaint();
    void paint();
    void uILayerFXPaint();

    KSAnimationInfo* sharedAni = nullptr;  // "hit_fx"
    std::array<FX, maxEffects> slots;      // those not alive are free

private:
    enum Layer { LAYER_DOWN, LAYER_NORMAL, LAYER_UI, LAYERS };

    void calDrawOrder();
    void paintLayer(Layer layer);

    std::array<std::vector<FX*>, LAYERS> layers;  // a new effect joins its own in the next frame
};
