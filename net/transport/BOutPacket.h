#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// One message to the server: its id, then its fields in the order of the wire. A
// field that doesn't fit is left out whole, those after it may still find room.
class BOutPacket {
public:
    static constexpr int capacity = 10240;

    BOutPacket() = default;  // without an id
    explicit BOutPacket(int type) { Init(type); }
    void Init(int type);

    int GetType() const;  // 0 for an empty one
    int length() const { return size; }

    template <class T>
    void Put(T value) {
        write(&value, sizeof(T));
    }
    void PutUInt64(uint64_t value) { Put(value); }

    // All of them or none.
    template <class T>
    bool Put(const T* values, int count) {
        return write(values, count * static_cast<int>(sizeof(T)));
    }

    // The length stands even when the bytes find no room.
    void PutString(std::string_view text);

    // Writes the frame, the header and the enciphered message: length() + 4 bytes.
    void Encode(uint8_t* frame, uint16_t marker, uint32_t key) const;

private:
    static constexpr int idLength = 2;

    bool write(const void* source, int length);

    std::array<uint8_t, capacity> buffer{};
    int size = 0;
};
