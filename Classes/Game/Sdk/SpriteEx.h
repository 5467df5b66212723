#pragma once

#include <memory>
#include <string>

#include "platform/ByteBuffer.h"
#include "platform/graphics/Sprite.h"
#include "platform/graphics/Texture.h"

// A picture from the web, stretched to a size unless that is 0. Its anchor is the middle.
class SpriteEx final : public platform::Node {
public:
    explicit SpriteEx(Size size = {});

    void draw(platform::Renderer& renderer) override;

    // Until the picture has come, and if it doesn't come, the former one stays.
    void updateWithUrl(const std::string& url);

private:
    void setImage(const ByteBuffer& encoded);

    Size size;
    std::unique_ptr<platform::Texture> texture;
    platform::Sprite picture;
    std::shared_ptr<char> alive = std::make_shared<char>();  // an answer may come when the sprite is gone
};
