/*
 * Reads an image group from its binary form: a header, then either an atlas with its rectangles or
 * separate pictures found through a table of offsets. The version is a character, and later ones
 * add fields, so the reads must keep their exact order and sizes. Damage found on the way empties
 * the group again, so callers see no half-filled one.
 */
#include "engine/drawing/KSGid.h"

#include "engine/files/ByteReader.h"

namespace {

constexpr uint8_t oldestVersion = '7';

void readCostumes(ByteReader& file, int imageCount, KSImage& image) {
    for (int& costume : image.costume) {
        costume = file.s32();
        // -1 stands for the first costume. The range check waits for a second pass, so that copies
        // of a bad first one are caught too: with 6 images, 4, -1, 9 becomes 4, 4, -1.
        if (costume == -1) costume = image.costume[0];
    }
    for (int& costume : image.costume) {
        if (costume < 0 || costume >= imageCount) costume = -1;
    }
}

KSImage readImage(ByteReader& file, uint8_t version, int imageCount) {
    KSImage image;
    const int width = file.u16();
    const int height = file.u16();
    file.skip(6);
    const int pivotX = file.u16();
    const int pivotY = file.u16();
    file.skip(5);
    image.additive = file.u8() == 1;
    // Versions compare by character code, where the digits come before the letters: '9' is older
    // than 'B'.
    if (version >= 'B') file.skip(1);
    if (version >= 'D') file.skip(1);
    if (version >= '9') readCostumes(file, imageCount, image);

    image.width = static_cast<float>(width);
    image.height = static_cast<float>(height);
    // The pivot in pixels becomes a fraction of the size, 16 of 64 giving 0.25. An empty picture
    // keeps the default anchor, which avoids a division by zero.
    if (width > 0 && height > 0) image.anchor = {pivotX / image.width, pivotY / image.height};
    return image;
}

Rect readRect(ByteReader& file) {
    Rect rect;
    rect.x = file.u16();
    rect.y = file.u16();
    rect.width = file.u16();
    rect.height = file.u16();
    return rect;
}

}  // namespace

void KSGid::read(const SharedBytes& content, int pictures) {
    images.clear();
    rects.clear();
    kind = ImageGroupKind::Separate;

    ByteReader file(content.bytes);
    if (file.u8() != 'G' || file.u8() != 'B') return;
    const uint8_t version = file.u8();
    const int count = file.u16();
    if (version < oldestVersion) return;

    if (version >= '8') {
        if (file.u8() == 1) kind = ImageGroupKind::Atlas;
        file.skip(4);
    }
    if (version >= 'C') file.skip(1);

    const bool whole = kind == ImageGroupKind::Atlas ? readAtlas(file, content, version, count)
                                                     : readSeparate(file, content, version, count, pictures);
    if (!whole) {
        images.clear();
        rects.clear();
    }
}

bool KSGid::readAtlas(ByteReader& file, const SharedBytes& content, uint8_t version, int count) {
    for (int i = 0; i < count && !file.failed(); ++i) rects.push_back(readRect(file));
    for (int i = 0; i < count && !file.failed(); ++i) images.push_back(readImage(file, version, count));
    if (file.failed()) return false;

    // What is left after the records is the one shared picture; textureOf looks for it in the
    // first image.
    if (!images.empty()) images[0].loadTexture(file.take(file.left()), content.owner);
    return true;
}

bool KSGid::readSeparate(ByteReader& file, const SharedBytes& content, uint8_t version, int count,
                         int pictures) {
    std::vector<size_t> starts;
    // The cast keeps a large offset from being widened as a negative number.
    for (int i = 0; i < count && !file.failed(); ++i) starts.push_back(static_cast<uint32_t>(file.s32()));
    if (file.failed()) return false;
    // The end of the content closes the last picture. With starts at 100 and 500 and a 20-byte
    // record of version '7', the first picture takes bytes 120 to 499.
    starts.push_back(content.bytes.size());

    for (int i = 0; i < count; ++i) {
        ByteReader record(content.bytes);
        record.skip(starts[i]);
        images.push_back(readImage(record, version, count));
        if (record.failed()) return false;

        // A picture ends where the next record starts.
        const size_t position = content.bytes.size() - record.left();
        // Records are read even for pictures that are not decoded, so their sizes and anchors are
        // known. The comparison also keeps the subtraction below from wrapping around.
        if ((pictures == ALL_PICTURES || pictures == i) && starts[i + 1] > position) {
            images[i].loadTexture(record.take(starts[i + 1] - position), content.owner);
        }
    }
    return true;
}
