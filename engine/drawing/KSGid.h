#pragma once

#include <cstdint>
#include <iterator>
#include <string>
#include <vector>

#include "engine/drawing/KSImage.h"
#include "platform/ByteBuffer.h"
#include "platform/Geometry.h"

class ByteReader;

enum class ImageGroupKind { Separate = 0, Atlas = 1 };

// An image group: pictures that animations draw from, each with a texture of its
// own or all cut from one atlas. KSGraphics holds and shares them by name.
struct KSGid {
    // Which pictures of a group with separate ones to decode: one image's, or these.
    enum Pictures { ALL_PICTURES = -1, NO_PICTURES = -2 };

    // Fills the group from a file's content. One that is damaged or too old to be
    // read gives a group without images.
    void read(const SharedBytes& content, int pictures = ALL_PICTURES);

    // The texture and the part of it that show the image; null when there is none.
    const platform::Texture* textureOf(int image, Rect& part) const {
        if (image < 0 || image >= std::ssize(images)) return nullptr;
        const bool atlas = kind == ImageGroupKind::Atlas;
        part = atlas ? rects[image] : Rect{0, 0, images[image].width, images[image].height};
        return images[atlas ? 0 : image].texture.get();
    }

    std::string name;
    bool loaded = false;
    bool locked = false;  // only the lock frees touch it
    ImageGroupKind kind = ImageGroupKind::Separate;
    float scale = 1;
    int useCount = 0;
    std::vector<KSImage> images;  // an atlas keeps its texture in the first one
    std::vector<Rect> rects;      // atlas only, one an image

private:
    // False when the file does not hold all that it promises.
    bool readAtlas(ByteReader& file, const SharedBytes& content, uint8_t version, int count);
    bool readSeparate(ByteReader& file, const SharedBytes& content, uint8_t version, int count, int pictures);
};
