#pragma once

#include "engine/files/ByteReader.h"

// A word list: each text is a little-endian length and its bytes, of which a zero
// byte ends the text.
class BBufferedInputStream : public ByteReader {
public:
    using ByteReader::ByteReader;

    std::string GetString() {
        const auto part = take(std::max(0, s32()));
        return {part.begin(), std::ranges::find(part, 0)};
    }
};
