#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <string>
#include <type_traits>

// One received message, read field by field in the order of the wire. Reading
// past the end gives 0 or an empty text and leaves the cursor: decoders rely on it
// and don't check.
class BInPacket {
public:
    static constexpr int capacity = 61440;
    static constexpr int longestText = 1023;

    // The length of the frame that starts with this header.
    static int frameLength(const uint8_t* header);

    // Takes the frame at the start of these bytes. False when it isn't all there or
    // is too long.
    bool SetPacket(const uint8_t* frame, int available);
    // Checks the frame's header against its marker, then deciphers the message.
    bool Decode(uint16_t marker, uint32_t key);
    void Clear();

    // bool, and integers of 1, 2, 4 and 8 bytes.
    template <class T>
    T Get() {
        std::array<uint8_t, sizeof(T)> bytes{};
        if (!read(bytes.data(), sizeof(T))) return T{};
        if constexpr (std::is_same_v<T, bool>) return bytes[0] != 0;
        return std::bit_cast<T>(bytes);
    }

    // All of them or none.
    template <class T>
    bool Get(T* destination, int count) {
        return read(destination, count * static_cast<int>(sizeof(T)));
    }

    // A text longer than longestText reads as empty, and its bytes are not skipped.
    std::string GetString();

    std::string DumpString() const;  // its size and its bytes, for a log

    int length() const { return size; }
    int remaining() const { return size - cursor; }

private:
    bool read(void* destination, int length);

    std::array<uint8_t, capacity> data{};
    int cursor = 0;
    int size = 0;
    uint16_t headerWord = 0;
};
