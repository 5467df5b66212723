#pragma once

#include <algorithm>
#include <cstdint>

// An opaque colour of bytes, as sprites and labels carry it.
struct Color3B {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;

    friend bool operator==(const Color3B&, const Color3B&) = default;
};

// A colour of floats from 0 to 1, as shapes and particles carry it.
struct Color4F {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    friend bool operator==(const Color4F&, const Color4F&) = default;
};

// A part from 0 to 1 as a byte, cut off.
inline uint8_t colorByte(float part) {
    const float value = part < 1 ? part * 255 : 255;
    return static_cast<uint8_t>(static_cast<int>(value > 0 ? value : 0));
}
