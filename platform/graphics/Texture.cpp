/*
 * Turns encoded pictures or plain pixels into OpenGL textures with premultiplied colours. A likely
 * PNG gets only its number and size at once; its decoding waits in TextureStore as a task that
 * holds the bytes and runs at the first bind. Anything else is decoded right away, so fromImage
 * can answer null. Uploads go to the texture that the store has bound, and the destructor leaves
 * the deletion to the store as well.
 */
#include "platform/graphics/Texture.h"

#include <GLES2/gl2.h>
#include <SDL_image.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "platform/graphics/TextureStore.h"
#include "platform/services/Files.h"

namespace platform {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Adding 127 rounds to the nearest value: a channel of 3 at alpha 128 gives (384 + 127) / 255 = 2,
// where plain division would give 1.
void multiplyByAlpha(SDL_Surface& picture) {
    for (int y = 0; y < picture.h; ++y) {
        // Rows start pitch bytes apart, which can be more than four times the width.
        uint8_t* pixel = static_cast<uint8_t*>(picture.pixels) + static_cast<size_t>(y) * picture.pitch;
        for (int x = 0; x < picture.w; ++x, pixel += 4) {
            if (pixel[3] == 255) continue;
            for (int channel = 0; channel < 3; ++channel) {
                pixel[channel] = static_cast<uint8_t>((pixel[channel] * pixel[3] + 127) / 255);
            }
        }
    }
}

Surface decode(std::span<const uint8_t> encoded) {
    SDL_RWops* stream = SDL_RWFromConstMem(encoded.data(), static_cast<int>(encoded.size()));
    // The 1 makes IMG_Load_RW close the stream, even when loading fails.
    Surface picture(stream ? IMG_Load_RW(stream, 1) : nullptr, &SDL_FreeSurface);
    if (picture && picture->format->format != SDL_PIXELFORMAT_RGBA32)
        picture.reset(SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (picture) multiplyByAlpha(*picture);
    return picture;
}

// Nothing unless it begins and ends as a PNG file does, and has a likely size.
std::optional<SDL_Point> sizeOfPng(std::span<const uint8_t> encoded) {
    using namespace std::string_view_literals;
    constexpr auto start = "\x89PNG\r\n\x1A\n\0\0\0\rIHDR"sv;  // width and height follow
    constexpr auto end = "IEND\xAE\x42\x60\x82"sv;
    constexpr uint32_t longestSide = 8192;

    const std::string_view file(reinterpret_cast<const char*>(encoded.data()), encoded.size());
    // The length is checked first, so numberAt can't read past the end.
    if (file.size() < start.size() + 8 + end.size() || !file.starts_with(start) || !file.ends_with(end))
        return std::nullopt;

    const auto numberAt = [encoded](size_t place) {
        uint32_t number = 0;
        // The highest byte comes first: 0, 0, 2, 128 make 2 * 256 + 128 = 640.
        for (const uint8_t byte : encoded.subspan(place, 4)) number = number << 8 | byte;
        return number;
    };
    const uint32_t width = numberAt(start.size());
    const uint32_t height = numberAt(start.size() + 4);
    if (std::min(width, height) == 0 || std::max(width, height) > longestSide) return std::nullopt;
    return SDL_Point{static_cast<int>(width), static_cast<int>(height)};
}

// Without mipmaps the default minifying filter would leave the texture incomplete, and OpenGL ES 2
// needs clamped edges for sides that aren't powers of two.
void fillBoundTexture(int width, int height, const void* pixels) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

void fillBoundTexture(std::span<const uint8_t> encoded) {
    if (const Surface picture = decode(encoded))
        return fillBoundTexture(picture->w, picture->h, picture->pixels);
    // The texture's size is already known to its users, but coordinates are parts of the picture,
    // so a single pixel serves any quad.
    const uint32_t transparent = 0;
    fillBoundTexture(1, 1, &transparent);
}

}  // namespace

std::unique_ptr<Texture> Texture::fromImage(std::span<const uint8_t> encoded,
                                            std::shared_ptr<const void> owner) {
    if (const auto size = sizeOfPng(encoded)) {
        // The task outlives this call, so the bytes need an owner that it can hold; the span is
        // turned to the copy before both are captured.
        if (!owner) {
            const auto copy = std::make_shared<const ByteBuffer>(encoded.begin(), encoded.end());
            encoded = *copy;
            owner = copy;
        }
        // The constructor without pixels is private, out of reach for make_unique.
        std::unique_ptr<Texture> texture(new Texture(size->x, size->y));
        TextureStore::Instance().fillLater(
            texture->name, [encoded, owner = std::move(owner)] { fillBoundTexture(encoded); });
        return texture;
    }

    const Surface picture = decode(encoded);
    if (!picture) return nullptr;
    return std::make_unique<Texture>(picture->w, picture->h, static_cast<const uint8_t*>(picture->pixels));
}

std::unique_ptr<Texture> Texture::fromPackage(std::string_view name) {
    const std::optional<ByteBuffer> file = Files::readPackageFile(name);
    // The file's bytes end with this function, and no owner is passed, so fromImage copies a PNG.
    return file ? fromImage(*file) : nullptr;
}

Texture::Texture(int width, int height)
    : size{static_cast<float>(width), static_cast<float>(height)}, pixel{1 / size.width, 1 / size.height} {
    glGenTextures(1, &name);
}

Texture::Texture(int width, int height, const uint8_t* premultipliedPixels) : Texture(width, height) {
    TextureStore::Instance().bind(name);
    fillBoundTexture(width, height, premultipliedPixels);
}

Texture::~Texture() { TextureStore::Instance().discard(name); }

void Texture::replacePart(int x, int y, int width, int height, const uint8_t* premultipliedPixels) {
    // Binding runs a waiting fill first; otherwise the whole picture would later overwrite this
    // part.
    TextureStore::Instance().bind(name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, premultipliedPixels);
}

}  // namespace platform
