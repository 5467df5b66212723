/*
 * Runs each waiting fill at its texture's first bind and deletes discarded textures one endFrame
 * late.
 */
#include "platform/graphics/TextureStore.h"

#include <GLES2/gl2.h>

#include <utility>

namespace platform {

TextureStore& TextureStore::Instance() {
    // Never destroyed, since textures of static objects may outlive it otherwise.
    static TextureStore& store = *new TextureStore;
    return store;
}

void TextureStore::fillLater(uint32_t texture, std::function<void()> fill) {
    unfilled[texture] = std::move(fill);
}

void TextureStore::bind(uint32_t texture) {
    glBindTexture(GL_TEXTURE_2D, texture);
    // The entry leaves the map before its fill runs, so a fill can't run twice.
    if (const auto fill = unfilled.extract(texture)) fill.mapped()();
}

void TextureStore::fillAll() {
    while (!unfilled.empty()) bind(unfilled.begin()->first);
}

void TextureStore::endFrame() {
    for (const uint32_t texture : discardedEarlier) {
        // OpenGL may give a deleted number out again, so no old fill may stay under it.
        unfilled.erase(texture);
        glDeleteTextures(1, &texture);
    }
    discardedEarlier.clear();
    discardedEarlier.swap(discarded);
}

}  // namespace platform
