/*
 * Checks how messages are written, framed, enciphered and read back. A BOutPacket collects a type
 * and fields, and Encode puts a four-byte header before them; on the other side SetPacket takes
 * the frame, Decode checks the marker and deciphers, and the Get calls then read the fields in the
 * order they were written. The helpers run this path whole, or skip the cipher to hand the reader
 * malformed messages.
 */
#include <gtest/gtest.h>

#include "net/transport/BInPacket.h"
#include "net/transport/BOutPacket.h"
#include "net/transport/SharedKeys.h"
#include "platform/ByteBuffer.h"

namespace {

// The two directions carry complementary markers, so a frame can't pass for one of the other side.
// The cast cuts the result back to 16 bits, as ~ works on an int.
constexpr uint16_t serverMarker = static_cast<uint16_t>(~SharedKeys::clientFrameMarker);

// A received message, as it stands after deciphering.
BInPacket messageOf(const ByteBuffer& bytes) {
    // The length is the xor of the two little-endian header words. With the first word zero, the
    // second is the plain length.
    ByteBuffer frame{0, 0, static_cast<uint8_t>(bytes.size()), static_cast<uint8_t>(bytes.size() >> 8)};
    frame.insert(frame.end(), bytes.begin(), bytes.end());
    BInPacket packet;
    EXPECT_TRUE(packet.SetPacket(frame.data(), static_cast<int>(frame.size())));
    return packet;
}

ByteBuffer frameOf(const BOutPacket& packet, uint32_t key) {
    ByteBuffer frame(packet.length() + 4);
    packet.Encode(frame.data(), SharedKeys::clientFrameMarker, key);
    return frame;
}

// What the server reads of a message.
BInPacket sent(const BOutPacket& packet) {
    const ByteBuffer frame = frameOf(packet, 1);
    BInPacket received;
    EXPECT_TRUE(received.SetPacket(frame.data(), static_cast<int>(frame.size())));
    EXPECT_TRUE(received.Decode(SharedKeys::clientFrameMarker, 1));
    return received;
}

TEST(Packet, FramesKeepTheirFormOnTheWire) {
    BOutPacket request(20);
    request.Put<uint8_t>(0);
    request.Put<uint32_t>(20);
    request.Put<uint32_t>(0);
    // The header words 0x3656 and 0x365d give 0x000b by xor: 11 bytes, made up of the type (2),
    // one byte and two 32-bit fields.
    EXPECT_EQ(frameOf(request, 0x11223344), ByteBuffer({0x56, 0x36, 0x5d, 0x36, 0x1e, 0xf4, 0xfa, 0xa2, 0x63,
                                                        0xee, 0xa5, 0x1d, 0x47, 0xa7, 0x36}));

    // 0x8ded xor 0x8def is 2, so the frame is complete at 4 + 2 bytes, and one byte less must be
    // refused.
    const ByteBuffer keepAlive = {0xed, 0x8d, 0xef, 0x8d, 0xd0, 0xb1};
    BInPacket packet;
    EXPECT_FALSE(packet.SetPacket(keepAlive.data(), 5)) << "its last byte is still to come";
    ASSERT_TRUE(packet.SetPacket(keepAlive.data(), 6));
    EXPECT_FALSE(packet.Decode(SharedKeys::clientFrameMarker, 0x55667788)) << "not from the server";
    ASSERT_TRUE(packet.Decode(serverMarker, 0x55667788));
    EXPECT_EQ(packet.length(), 2);
    EXPECT_EQ(packet.Get<uint16_t>(), 0x1001);
}

TEST(Packet, FieldsReadBackAsWritten) {
    const uint16_t words[] = {1, 0xFFFE};
    const uint64_t ids[] = {0x0102030405060708, UINT64_MAX};
    BOutPacket request(0x1234);
    request.Put(true);
    request.Put<int16_t>(-2);
    request.PutUInt64(ids[0]);
    request.PutString("영웅");
    request.PutString("");
    request.Put(words, 2);
    request.Put(ids, 2);

    BInPacket packet = sent(request);
    uint64_t readIds[2] = {};
    EXPECT_EQ(packet.Get<uint16_t>(), 0x1234);
    EXPECT_EQ(packet.Get<bool>(), true);
    EXPECT_EQ(packet.Get<int16_t>(), -2);
    EXPECT_EQ(packet.Get<uint64_t>(), ids[0]);
    EXPECT_EQ(packet.GetString(), "영웅");
    EXPECT_EQ(packet.GetString(), "");
    // Arrays are written without a count, so the words 1 and 0xFFFE lie side by side and read as
    // one little-endian 32-bit value.
    EXPECT_EQ(packet.Get<uint32_t>(), 0xFFFE0001);
    EXPECT_TRUE(packet.Get(readIds, 2));
    EXPECT_EQ(readIds[1], ids[1]);
    EXPECT_EQ(packet.remaining(), 0);
}

TEST(Packet, ReadingPastTheEndGivesNothingAndStays) {
    BInPacket packet = messageOf({7, 8, 9});
    uint32_t values[1] = {5};
    // Four bytes are asked for and three are left: the result is 0 and the position doesn't move,
    // which is why the 7 can still be read below.
    EXPECT_EQ(packet.Get<uint32_t>(), 0u);
    EXPECT_FALSE(packet.Get(values, 1));
    EXPECT_FALSE(packet.Get(values, -1));
    EXPECT_EQ(values[0], 5u);
    EXPECT_EQ(packet.Get<uint8_t>(), 7);
    EXPECT_EQ(packet.remaining(), 2);
}

TEST(Packet, TextsThatCantBeReadAreEmpty) {
    // The length prefix is little-endian: 0x03FF is 1023, the longest text accepted, and 0x0400 is
    // 1024. A refused text still uses up its two length bytes, but a lone length byte stays
    // unread.
    ByteBuffer longest(2 + 1023, 'a');
    longest[0] = 0xFF, longest[1] = 0x03;
    ByteBuffer tooLong(2 + 1024, 'a');
    tooLong[0] = 0x00, tooLong[1] = 0x04;

    struct {
        const char* what;
        ByteBuffer message;
        std::string expected;
        int remaining;
    } cases[] = {
        {"a zero byte ends the text, not the field", {5, 0, 'a', 'b', 0, 'c', 'd', 1}, "ab", 1},
        {"the longest", longest, std::string(1023, 'a'), 0},
        {"too long, its bytes stay", tooLong, "", 1024},
        {"cut off", {3, 0, 'a', 'b'}, "", 2},
        {"negative length", {0xFF, 0xFF, 'a'}, "", 1},
        {"half a length", {3}, "", 1},
    };
    for (const auto& c : cases) {
        BInPacket packet = messageOf(c.message);
        EXPECT_EQ(packet.GetString(), c.expected) << c.what;
        EXPECT_EQ(packet.remaining(), c.remaining) << c.what;
    }
}

TEST(Packet, AFieldThatDoesntFitIsLeftOutWhole) {
    BOutPacket request(1);
    // Type and text length take 2 bytes each, so this filling leaves exactly 2 free: too few for
    // the 32-bit field, enough for the length of "b".
    const std::string filling(BOutPacket::capacity - 6, 'a');
    request.PutString(filling);
    request.Put<uint32_t>(1);
    request.PutString("b");  // only its length finds room
    EXPECT_EQ(request.length(), BOutPacket::capacity);

    const uint16_t words[] = {1, 2};
    request.Init(1);
    request.PutString(filling);
    // The first word alone would fit in the 2 free bytes. That the single byte below ends at
    // capacity - 1 proves that no part of the array was written.
    EXPECT_FALSE(request.Put(words, 2));
    request.Put<uint8_t>(9);
    EXPECT_EQ(request.length(), BOutPacket::capacity - 1);
}

TEST(Packet, KnowsItsTypeAlsoWithoutFields) {
    BOutPacket request;
    EXPECT_EQ(request.GetType(), 0);
    request.Init(0x1234);
    EXPECT_EQ(request.GetType(), 0x1234);
}

TEST(Packet, TakesMessagesUpToItsCapacity) {
    // 61436 bytes and the header make 61440, the largest frame taken; one byte more is refused.
    for (const int length : {61436, 61437}) {
        ByteBuffer frame(4 + length);
        frame[2] = static_cast<uint8_t>(length);
        frame[3] = static_cast<uint8_t>(length >> 8);
        EXPECT_EQ(BInPacket().SetPacket(frame.data(), 4 + length), length == 61436);
    }
}

}  // namespace
