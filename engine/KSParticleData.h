#pragma once

#include <string>

#include "engine/KSImage.h"
#include "platform/Value.h"

// The definition of a particle effect, shared by name.
struct KSParticleData {
    std::string name;
    int refCount = 0;
    bool loaded = false;
    bool additive = false;
    ValueMap settings;  // for platform::ParticleSystem
    KSImage picture;
};
