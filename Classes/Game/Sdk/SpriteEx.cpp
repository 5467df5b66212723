/*
 * Loads a picture from the web, turns it into a texture and draws it through an inner sprite,
 * which takes over this node's position, scale and anchor at each draw.
 */
#include "Classes/Game/Sdk/SpriteEx.h"

#include "platform/services/HttpClient.h"

SpriteEx::SpriteEx(Size size) : size(size) { anchor = {0.5f, 0.5f}; }

void SpriteEx::updateWithUrl(const std::string& url) {
    platform::HttpClient::get(
        url, [this, sprite = std::weak_ptr(alive)](bool /*success*/, const ByteBuffer& body) {
            // Once alive has expired, this must not be touched.
            if (!sprite.expired()) setImage(body);
        });
}

void SpriteEx::setImage(const ByteBuffer& encoded) {
    std::unique_ptr<platform::Texture> next = platform::Texture::fromImage(encoded);
    if (!next) return;

    texture = std::move(next);
    contentSize = {texture->width(), texture->height()};
    picture.setTexture(*texture, {0, 0, texture->width(), texture->height()});
    // A size of 100 x 50 and a texture of 200 x 200 give the scales 0.5 and 0.25.
    if (size.width > 0) scale = {size.width / texture->width(), size.height / texture->height()};
}

void SpriteEx::draw(platform::Renderer& renderer) {
    if (!texture) return;
    picture.position = position;
    picture.scale = scale;
    picture.anchor = anchor;
    picture.draw(renderer);
}
