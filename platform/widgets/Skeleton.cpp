#include "platform/widgets/Skeleton.h"

#include <sstream>

#include "platform/services/Files.h"
#include "platform/services/JsonObject.h"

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

    const std::optional<ByteBuffer> image = Files::readFile(path.substr(0, path.rfind('/') + 1) + name);
    return image ? Texture::fromImage(*image) : nullptr;
}

// The box around the figure, from the point where it is placed. Empty when the file
// names none.
Rect figureBox(const std::string& path) {
    const std::optional<ByteBuffer> file = Files::readFile(path + ".json");
    if (!file) return {};

    const Json::Value figure = parseJsonObject({reinterpret_cast<const char*>(file->data()), file->size()});
    const auto number = [&](const char* name) {
        return static_cast<float>(numberIn(figure["skeleton"], name));
    };
    return {number("x"), number("y"), number("width"), number("height")};
}

}  // namespace

Skeleton::Skeleton(const std::string& path, float scale) : texture(firstPicture(path)) {
    this->scale = {scale, scale};
    anchor = {0.5f, 0.5f};
    if (!texture) return;
    contentSize = {texture->width(), texture->height()};
    picture.setTexture(*texture, {0, 0, texture->width(), texture->height()});

    const Rect box = figureBox(path);
    if (box.width <= 0 || box.height <= 0) return;
    contentSize = {box.width, box.height};
    anchor = {-box.x / box.width, -box.y / box.height};
}

void Skeleton::draw(Renderer& renderer) {
    if (!texture) return;
    picture.position = position;
    picture.scale = {scale.x * contentSize.width / texture->width(),
                     scale.y * contentSize.height / texture->height()};
    picture.anchor = anchor;
    picture.draw(renderer);
}

}  // namespace platform
