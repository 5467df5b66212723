/*
 * Copies one frame out of a byte buffer, deciphers its message and hands it out field by field.
 * SetPacket must succeed before Decode, which needs the header word kept there, and reads make
 * sense only after both. All reads pass through one bounds check that moves the shared cursor.
 */
#include "net/transport/BInPacket.h"

#include <cstring>

#include "engine/text/AppText.h"
#include "net/transport/BNetUtil.h"
#include "net/transport/CCipher.h"

namespace {

// The low byte comes first, whatever the machine: 34 12 in hex reads as 0x1234.
uint16_t wordAt(const uint8_t* bytes) { return static_cast<uint16_t>(bytes[0] | bytes[1] << 8); }

}  // namespace

int BInPacket::frameLength(const uint8_t* header) {
    // The second word is the first crossed with the length, so crossing them again leaves the
    // length. Words 0x1234 and 0x1238 give 12, a frame of 16 bytes. Four bytes must be readable.
    return BNetUtil::frameHeaderLength + (wordAt(header) ^ wordAt(header + 2));
}

bool BInPacket::SetPacket(const uint8_t* frame, int available) {
    const int length = frameLength(frame);
    const int messageLength = length - BNetUtil::frameHeaderLength;
    if (length > available || length > capacity) {
        BNetUtil::Log(app::Format("[BInPacket::SetPacket] DataLen:%d is larger than Buffer Size:%d",
                                  messageLength, capacity));
        return false;
    }

    headerWord = wordAt(frame);
    cursor = 0;
    size = messageLength;
    std::memcpy(data.data(), frame + BNetUtil::frameHeaderLength, size);
    return true;
}

bool BInPacket::Decode(uint16_t marker, uint32_t key) {
    // The shift binds first: the key's upper half is crossed with the header word and must give
    // the marker.
    if ((headerWord ^ key >> 16) != marker) {
        BNetUtil::Log("Incorrect packet header sequencing!!!");
        return false;
    }
    // Works in place. The key is a local copy, so the caller's key stays as it was.
    CCipher::Decrypt(data.data(), data.data(), size, &key);
    return true;
}

void BInPacket::Clear() { cursor = size = 0; }

std::string BInPacket::GetString() {
    const int length = Get<int16_t>();
    // This also catches a length that could not be read, which comes back as 0.
    if (length <= 0) return {};
    if (length > longestText) {
        BNetUtil::Log(app::Format("[BPacketBox::GetString] local Buffer is insufficient!!!->%d bytes",
                                  length - longestText));
        return {};
    }

    std::string text(length, '\0');
    if (!read(text.data(), length)) return {};
    return text.c_str();  // a zero byte ends it early
}

bool BInPacket::read(void* destination, int length) {
    // A count from the message itself may be negative.
    if (length < 0 || length > remaining()) {
        BNetUtil::Log(app::Format("[BInPacketT::Get] Recv Data size:%d is insufficient!!!->%d bytes", size,
                                  length - remaining()));
        return false;
    }
    std::memcpy(destination, data.data() + cursor, length);
    cursor += length;
    return true;
}

std::string BInPacket::DumpString() const {
    std::string text = app::Format("[DataLen:%d] ", size);
    for (int i = 0; i < size; ++i) text += app::Format("%02x ", data[i]);
    return text;
}
