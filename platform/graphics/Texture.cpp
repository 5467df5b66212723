#include "platform/graphics/Texture.h"

#include <GLES2/gl2.h>
#include <SDL_image.h>

#include "platform/graphics/Renderer.h"
#include "platform/services/Files.h"

namespace platform {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

void multiplyByAlpha(SDL_Surface& picture) {
    for (int y = 0; y < picture.h; ++y) {
        uint8_t* pixel = static_cast<uint8_t*>(picture.pixels) + static_cast<size_t>(y) * picture.pitch;
        for (int x = 0; x < picture.w; ++x, pixel += 4) {
            if (pixel[3] == 255) continue;
            for (int channel = 0; channel < 3; ++channel) {
                pixel[channel] = static_cast<uint8_t>((pixel[channel] * pixel[3] + 127) / 255);
            }
        }
    }
}

}  // namespace

std::unique_ptr<Texture> Texture::fromImage(std::span<const uint8_t> encoded) {
    SDL_RWops* stream = SDL_RWFromConstMem(encoded.data(), static_cast<int>(encoded.size()));
    if (!stream) return nullptr;
    Surface picture(IMG_Load_RW(stream, 1), &SDL_FreeSurface);
    if (picture && picture->format->format != SDL_PIXELFORMAT_RGBA32)
        picture.reset(SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!picture) return nullptr;

    multiplyByAlpha(*picture);
    return std::make_unique<Texture>(picture->w, picture->h, static_cast<const uint8_t*>(picture->pixels));
}

std::unique_ptr<Texture> Texture::fromPackage(std::string_view name) {
    const std::optional<ByteBuffer> file = Files::readPackageFile(name);
    return file ? fromImage(*file) : nullptr;
}

Texture::Texture(int width, int height, const uint8_t* premultipliedPixels)
    : size{static_cast<float>(width), static_cast<float>(height)}, pixel{1 / size.width, 1 / size.height} {
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, premultipliedPixels);
}

Texture::~Texture() { Renderer::discardTexture(name); }

void Texture::replacePart(int x, int y, int width, int height, const uint8_t* premultipliedPixels) {
    glBindTexture(GL_TEXTURE_2D, name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, premultipliedPixels);
}

}  // namespace platform
