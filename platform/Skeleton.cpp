/*
 * Shows a single still picture, the first that an atlas file names. The constructor loads it and
 * sizes the node by it, and draw hands the node's placement on to an inner picture.
 */
#include "platform/Skeleton.h"

#include <sstream>

#include "platform/Files.h"

namespace platform {

namespace {

// An atlas names its first picture, which lies beside it, in its first line with text.
std::unique_ptr<Texture> firstPicture(const std::string& path) {
    const std::optional<ByteBuffer> atlas = Files::readFile(path + ".atlas");
    if (!atlas) return nullptr;

    std::istringstream text(std::string(atlas->begin(), atlas->end()));
    std::string name;
    std::getline(text >> std::ws, name);
    while (name.ends_with('\r') || name.ends_with(' ')) name.pop_back();

    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the folder is empty;
    // "a/b/hero" gives "a/b/".
    const std::optional<ByteBuffer> image = Files::readFile(path.substr(0, path.rfind('/') + 1) + name);
    return image ? Texture::fromImage(*image) : nullptr;
}

}  // namespace

Skeleton::Skeleton(const std::string& path, float scale) : texture(firstPicture(path)) {
    this->scale = {scale, scale};
    anchor = {0.5f, 0.5f};
    // Without a texture the size is left alone and draw paints nothing.
    if (!texture) return;
    contentSize = {texture->width(), texture->height()};
    picture.setTexture(*texture, {0, 0, texture->width(), texture->height()});
}

void Skeleton::draw(Renderer& renderer) {
    if (!texture) return;
    picture.position = position;
    picture.scale = scale;
    picture.anchor = anchor;
    picture.draw(renderer);
}

}  // namespace platform
