/*
 * Lays a message out in a fixed buffer and wraps it for sending. Fields are appended at size, so
 * Init must come before them for the id to stand in front. Encode leaves the stored message plain.
 */
#include "net/transport/BOutPacket.h"

#include <cstring>

#include "engine/text/AppText.h"
#include "net/transport/BNetUtil.h"
#include "net/transport/CCipher.h"

void BOutPacket::Init(int type) {
    size = 0;
    Put(static_cast<int16_t>(type));
}

int BOutPacket::GetType() const {
    int16_t type = 0;
    std::memcpy(&type, buffer.data(), idLength);
    return type;
}

void BOutPacket::PutString(std::string_view text) {
    Put(static_cast<int16_t>(text.size()));
    if (!text.empty()) write(text.data(), static_cast<int>(text.size()));
}

void BOutPacket::Encode(uint8_t* frame, uint16_t marker, uint32_t key) const {
    const auto first = static_cast<uint16_t>(marker ^ key >> 16);
    // XORing the two halves gives the size back: 0x1235 and 0x1233 stand for 6 bytes.
    const auto second = static_cast<uint16_t>(first ^ size);
    std::memcpy(frame, &first, sizeof(first));
    std::memcpy(frame + sizeof(first), &second, sizeof(second));
    // The key is this call's own copy, so advancing it leaves the caller's as it was.
    CCipher::Encrypt(frame + BNetUtil::frameHeaderLength, buffer.data(), size, &key);
}

bool BOutPacket::write(const void* source, int length) {
    if (size + length > capacity) {
        BNetUtil::Log(app::Format("[BOutPacket::Put] Buffer size:%d is insufficient!!->%d bytes", capacity,
                                  size + length - capacity));
        return false;
    }
    std::memcpy(buffer.data() + size, source, length);
    size += length;
    return true;
}
