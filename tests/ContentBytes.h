/*
 * Packs numbers and texts into bytes, little end first except for bigS32() and the length before a
 * text, and returns itself from each call so that calls can be chained.
 */
#pragma once

#include <initializer_list>
#include <string_view>

#include "platform/ByteBuffer.h"

// Builds content files by hand, value after value.
struct ContentBytes {
    ContentBytes& u8(std::initializer_list<int> values) { return little(values, 1); }
    ContentBytes& s16(std::initializer_list<int> values) { return little(values, 2); }
    ContentBytes& s32(std::initializer_list<int> values) { return little(values, 4); }

    ContentBytes& bigS32(int value) {
        for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(value >> shift));
        return *this;
    }

    // The length comes first and no zero ends the text: "ab" becomes 00 00 00 02 61 62.
    ContentBytes& text(std::string_view text) {
        bigS32(static_cast<int>(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
        return *this;
    }

    ContentBytes& zeros(size_t count) {
        bytes.resize(bytes.size() + count);
        return *this;
    }

    ByteBuffer bytes;

private:
    ContentBytes& little(std::initializer_list<int> values, int width) {
        for (int value : values) {
            // Lowest byte first: 258 in two bytes is 02 01. Higher bits that do not fit the width
            // are dropped.
            for (int i = 0; i < width; ++i) bytes.push_back(static_cast<uint8_t>(value >> 8 * i));
        }
        return *this;
    }
};
