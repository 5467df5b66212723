/*
 * Shows a figure as still pictures cut from one texture. The constructor loads that texture and
 * reads the number of pictures, their seconds and the figure's box from the files at path. After
 * that draw() chooses a picture by the age that update() adds up, and drawPicture() stretches its
 * strip of the texture over contentSize. Without a texture nothing is measured and nothing is
 * drawn.
 */
#include "platform/widgets/Skeleton.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "platform/services/Files.h"
#include "platform/services/JsonObject.h"

namespace platform {

namespace {

constexpr float fadeTime = 1;  // seconds from one picture into the next

// An atlas names its first picture, which lies beside it, in its first line with text.
std::unique_ptr<Texture> firstPicture(const std::string& path) {
    const std::optional<ByteBuffer> atlas = Files::readFile(path + ".atlas");
    if (!atlas) return nullptr;

    std::istringstream text(std::string(atlas->begin(), atlas->end()));
    std::string name;
    std::getline(text >> std::ws, name);
    while (name.ends_with('\r') || name.ends_with(' ')) name.pop_back();

    // Without a slash rfind() gives npos, and npos + 1 is 0, so the name then stands alone.
    const std::optional<ByteBuffer> image = Files::readFile(path.substr(0, path.rfind('/') + 1) + name);
    return image ? Texture::fromImage(*image) : nullptr;
}

// What the .json says of the whole figure; empty without one.
Json::Value wholeFigure(const std::string& path) {
    const std::optional<ByteBuffer> file = Files::readFile(path + ".json");
    if (!file) return {};
    return parseJsonObject({reinterpret_cast<const char*>(file->data()), file->size()})["skeleton"];
}

}  // namespace

Skeleton::Skeleton(const std::string& path, float scale) : texture(firstPicture(path)) {
    this->scale = {scale, scale};
    anchor = {0.5f, 0.5f};
    if (!texture) return;

    const Json::Value figure = wholeFigure(path);
    const auto number = [&](const char* name) { return static_cast<float>(numberIn(figure, name)); };
    pictureTime = number("seconds");
    // At least 1, since heights are divided by it, and at most one picture for each row of pixels.
    if (pictureTime > 0) pictures = std::clamp(number("pictures"), 1.0f, texture->height());
    contentSize = {texture->width(), texture->height() / pictures};

    // The box around it, from the point where it is placed.
    const Size box{number("width"), number("height")};
    if (box.width <= 0 || box.height <= 0) return;
    contentSize = box;
    // An x of -50 in a width of 200 puts the anchor at 0.25.
    anchor = {-number("x") / box.width, -number("y") / box.height};
}

void Skeleton::draw(Renderer& renderer) {
    if (!texture) return;

    // With 3 pictures of 2 seconds each, an age of 2.5 gives picture 1 and a fade of 0.5: picture
    // 0 is drawn in full and picture 1 over it at half strength. From 6 seconds on the minimum
    // holds picture 2.
    const float shown = pictureTime > 0 ? std::min(std::floor(age / pictureTime), pictures - 1) : 0;
    const float fade = (age - shown * pictureTime) / fadeTime;
    if (shown > 0 && fade < 1) drawPicture(renderer, shown - 1, 1);
    drawPicture(renderer, shown, shown > 0 ? std::min(fade, 1.0f) : 1);
}

void Skeleton::drawPicture(Renderer& renderer, float index, float alpha) {
    const Size size{texture->width(), texture->height() / pictures};
    picture.setTexture(*texture, {0, index * size.height, size.width, size.height});
    picture.position = position;
    picture.scale = {scale.x * contentSize.width / size.width, scale.y * contentSize.height / size.height};
    picture.anchor = anchor;
    picture.opacity = static_cast<uint8_t>(alpha * 255);
    picture.draw(renderer);
}

}  // namespace platform
