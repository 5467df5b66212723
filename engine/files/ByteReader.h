#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>

// Reads a content file value by value. The files come from downloads and may be
// damaged: what isn't there whole reads as 0 or empty, as does all that follows.
class ByteReader {
public:
    explicit ByteReader(std::span<const uint8_t> content) : bytes(content) {}

    uint8_t u8() { return static_cast<uint8_t>(little(1)); }
    int8_t s8() { return static_cast<int8_t>(little(1)); }
    uint16_t u16() { return static_cast<uint16_t>(little(2)); }
    int16_t s16() { return static_cast<int16_t>(little(2)); }
    int32_t s32() { return static_cast<int32_t>(little(4)); }

    int32_t bigS32() {
        uint32_t value = 0;
        for (uint8_t byte : take(4)) value = value << 8 | byte;
        return static_cast<int32_t>(value);
    }

    // A big-endian length and its bytes, of which a zero byte ends the text.
    std::string text() {
        const auto part = take(std::max(0, bigS32()));
        return {part.begin(), std::ranges::find(part, 0)};
    }

    std::span<const uint8_t> take(size_t length) {
        if (length > left()) {
            position = bytes.size();
            cutShort = true;
            return {};
        }
        position += length;
        return bytes.subspan(position - length, length);
    }
    void skip(size_t length) { take(length); }

    size_t left() const { return bytes.size() - position; }
    bool failed() const { return cutShort; }  // something was not there

private:
    uint32_t little(size_t width) {
        uint32_t value = 0;
        int shift = 0;
        for (uint8_t byte : take(width)) {
            value |= static_cast<uint32_t>(byte) << shift;
            shift += 8;
        }
        return value;
    }

    std::span<const uint8_t> bytes;
    size_t position = 0;
    bool cutShort = false;
};
