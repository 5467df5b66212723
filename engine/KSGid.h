#pragma once

#include <string>
#include <vector>

#include "engine/KSImage.h"
#include "platform/Geometry.h"

enum class ImageGroupKind { Separate = 0, Atlas = 1 };

// An image group: pictures that animations draw from, each with a texture of its
// own or all cut from one atlas. KSGraphics holds and shares them by name.
struct KSGid {
    // The texture and the part of it that show the image; null when there is none.
    const platform::Texture* textureOf(int image, Rect& part) const;

    std::string name;
    bool loaded = false;
    bool locked = false;  // only the lock frees touch it
    ImageGroupKind kind = ImageGroupKind::Separate;
    float scale = 1;
    int useCount = 0;
    std::vector<KSImage> images;  // an atlas keeps its texture in the first one
    std::vector<Rect> rects;      // atlas only, one an image
};
