/*
 * Enciphers byte by byte: the bits of a byte are rearranged, the result is XORed with the table
 * entry that the key's low byte picks, and MorphKey makes the next key from the plain byte.
 * Decrypt undoes the steps in reverse and feeds the same plain bytes to MorphKey, which keeps both
 * sides in step. The string functions put a length in front and build on these two.
 */
#include "net/transport/CCipher.h"

#include <algorithm>
#include <bit>

#include "net/transport/SharedKeys.h"

namespace {

constexpr const auto& bShuffle = SharedKeys::cipherTable;
constexpr int lengthBytes = 4;

uint8_t swapNibbles(uint8_t byte) { return std::rotl(byte, 4); }

// Swaps the two bits of each pair: 0xB4, 10 11 01 00, becomes 0x78, 01 11 10 00. Like swapNibbles
// it is its own inverse.
uint8_t swapNeighbouringBits(uint8_t byte) {
    return static_cast<uint8_t>((byte & 0x55) << 1 | (byte & 0xAA) >> 1);
}

}  // namespace

void CCipher::MorphKey(uint32_t* key, uint8_t plain) {
    const auto k0 = static_cast<uint8_t>(*key);
    const auto k1 = static_cast<uint8_t>(*key >> 8);
    const auto k2 = static_cast<uint8_t>(*key >> 16);
    const auto k3 = static_cast<uint8_t>(*key >> 24);

    // The new bytes come from the old four, cut to 8 bits; m3 also takes the new m0, so m0 must be
    // ready before it.
    const auto m0 = static_cast<uint8_t>(k0 - plain + bShuffle[k1]);
    const auto m1 = static_cast<uint8_t>(k1 - (bShuffle[plain] ^ k2));
    const auto m2 = static_cast<uint8_t>(k2 ^ (bShuffle[k3] + plain));
    const auto m3 = static_cast<uint8_t>(k3 + bShuffle[plain] - m0);
    *key = std::rotl(uint32_t{m0} | uint32_t{m1} << 8 | uint32_t{m2} << 16 | uint32_t{m3} << 24, 3);
}

uint32_t CCipher::Hash(const uint8_t* data, int length, uint32_t* key) {
    uint32_t defaultKey = SharedKeys::defaultKey;
    if (!key) key = &defaultKey;
    for (int i = 0; i < length; ++i) MorphKey(key, data[i]);
    return *key;
}

void CCipher::Encrypt(uint8_t* destination, const uint8_t* source, int length, uint32_t* key) {
    uint32_t defaultKey = SharedKeys::defaultKey;
    if (!key) key = &defaultKey;
    for (int i = 0; i < length; ++i) {
        // Kept aside, because in place the next line overwrites it and MorphKey still needs it.
        const uint8_t plain = source[i];
        destination[i] = swapNeighbouringBits(swapNibbles(plain)) ^ bShuffle[*key & 0xFF];
        MorphKey(key, plain);
    }
}

void CCipher::Decrypt(uint8_t* destination, const uint8_t* source, int length, uint32_t* key) {
    uint32_t defaultKey = SharedKeys::defaultKey;
    if (!key) key = &defaultKey;
    for (int i = 0; i < length; ++i) {
        const uint8_t plain = swapNibbles(swapNeighbouringBits(source[i] ^ bShuffle[*key & 0xFF]));
        destination[i] = plain;
        MorphKey(key, plain);
    }
}

ByteBuffer CCipher::EncryptString(std::string_view text) {
    ByteBuffer data;
    data.reserve(lengthBytes + text.size());
    // Lowest byte first: 300 becomes 2C 01 00 00.
    for (int i = 0; i < lengthBytes; ++i) data.push_back(static_cast<uint8_t>(text.size() >> 8 * i));
    data.insert(data.end(), text.begin(), text.end());
    Encrypt(data.data(), data.data(), static_cast<int>(data.size()), nullptr);
    return data;
}

std::string CCipher::DecryptString(const ByteBuffer& data) {
    if (data.size() < lengthBytes) return {};

    ByteBuffer plain(data.size());
    Decrypt(plain.data(), data.data(), static_cast<int>(data.size()), nullptr);
    const uint32_t length = plain[0] | plain[1] << 8 | plain[2] << 16 | uint32_t{plain[3]} << 24;
    // The size check above keeps this difference from wrapping; 10 bytes of data allow a length of
    // 6 at most.
    if (length > plain.size() - lengthBytes) return {};

    const auto text = plain.begin() + lengthBytes;
    // The text ends at its first zero byte, even when the length reaches further.
    return {text, std::find(text, text + length, 0)};
}

bool CCipher::EncryptStr(std::span<uint8_t> destination, const char* text) {
    const ByteBuffer data = EncryptString(text);
    if (data.size() > destination.size()) return false;

    std::ranges::copy(data, destination.begin());
    return true;
}

bool CCipher::DecryptStr(std::span<char> destination, std::span<const uint8_t> data) {
    const std::string text = DecryptString({data.begin(), data.end()});
    // Equal is too long as well: five letters need six places, one for the closing zero.
    if (text.size() >= destination.size()) return false;

    std::copy_n(text.c_str(), text.size() + 1, destination.begin());
    return true;
}
