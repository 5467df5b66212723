#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "platform/ByteBuffer.h"

// The system's byte-stream cipher. Every call advances the key that it is given,
// so a stream may be worked off in pieces; without a key it starts from the
// default one. The key moves with the plain text: one wrong byte spoils the rest.
class CCipher {
public:
    static void MorphKey(uint32_t* key, uint8_t plain);
    static uint32_t Hash(const uint8_t* data, int length, uint32_t* key);

    // Source and destination may be the same.
    static void Encrypt(uint8_t* destination, const uint8_t* source, int length, uint32_t* key);
    static void Decrypt(uint8_t* destination, const uint8_t* source, int length, uint32_t* key);

    // A text with its length in front, always from the default key.
    static ByteBuffer EncryptString(std::string_view text);
    static std::string DecryptString(const ByteBuffer& data);
    // The same on plain arrays. False, and nothing written, when the destination is too short.
    static bool EncryptStr(std::span<uint8_t> destination, const char* text);
    static bool DecryptStr(std::span<char> destination, std::span<const uint8_t> data);
};
