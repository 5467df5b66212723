#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/drawing/KSImage.h"
#include "platform/services/Value.h"

// The definition of a particle effect, shared by name.
struct KSParticleData {
    // Fills the settings and the picture from a file's content; lengths are
    // multiplied by the scale.
    void read(std::span<const uint8_t> content, float scale);

    std::string name;
    int refCount = 0;
    bool loaded = false;
    bool additive = false;
    ValueMap settings;  // for platform::ParticleSystem
    KSImage picture;
};
