/*
 * Pins exact results of the cipher, CRC and MD5 code and checks that enciphered data can be read
 * back. The cipher works in place or from one buffer to another and moves a key passed by pointer
 * on with the bytes, so both directions must start from the same key.
 */
#include <gtest/gtest.h>

#include "net/transport/CCipher.h"
#include "net/transport/CCrc32.h"
#include "net/transport/MD5.h"

namespace {

ByteBuffer bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

// What servers, data files and saved files hold must stay readable.
TEST(Cipher, KeepsItsStoredForm) {
    ByteBuffer text = bytesOf("Hello");
    CCipher::Encrypt(text.data(), text.data(), 5, nullptr);
    EXPECT_EQ(text, ByteBuffer({0x01, 0x8C, 0x3E, 0x82, 0xC1}));

    const uint8_t key[] = {0x44, 0x33, 0x22, 0x11};
    EXPECT_EQ(CCipher::Hash(key, 4, nullptr), 0x1C055492u);
}

TEST(Cipher, AStreamMayBeWorkedOffInPieces) {
    ByteBuffer plain(256);
    for (size_t i = 0; i < plain.size(); ++i) plain[i] = static_cast<uint8_t>(i);

    ByteBuffer whole(256);
    uint32_t key = 0x11223344;
    CCipher::Encrypt(whole.data(), plain.data(), 256, &key);
    const uint32_t keyAfter = key;

    ByteBuffer pieces(256);
    key = 0x11223344;
    CCipher::Encrypt(pieces.data(), plain.data(), 100, &key);
    // The key isn't reset here: it goes on from where the first 100 bytes left it, as it does
    // inside the single run over 256.
    CCipher::Encrypt(pieces.data() + 100, plain.data() + 100, 156, &key);
    EXPECT_EQ(pieces, whole);
    EXPECT_EQ(key, keyAfter);

    key = 0x11223344;
    CCipher::Decrypt(whole.data(), whole.data(), 256, &key);
    EXPECT_EQ(whole, plain);
    EXPECT_EQ(key, keyAfter);
}

TEST(Cipher, StoredTextsSurviveAndDamagedOnesAreEmpty) {
    for (const std::string text : {"", "비밀번호 1"}) {
        const ByteBuffer stored = CCipher::EncryptString(text);
        // Four bytes come on top of any text: the empty one takes 4, the Korean one, 14 bytes in
        // UTF-8, takes 18.
        EXPECT_EQ(stored.size(), text.size() + 4);
        EXPECT_EQ(CCipher::DecryptString(stored), text);
    }

    const ByteBuffer stored = CCipher::EncryptString("text");
    EXPECT_EQ(CCipher::DecryptString({}), "");
    EXPECT_EQ(CCipher::DecryptString({stored.begin(), stored.begin() + 3}), "");
    EXPECT_EQ(CCipher::DecryptString({stored.begin(), stored.end() - 1}), "");
}

TEST(Checksums, MatchTheirPublishedValues) {
    // This is the CRC-32 without bit reflection or final inversion, so it differs from zlib's
    // 0xCBF43926 for the same digits.
    EXPECT_EQ(CCrc32::GetCrc32(bytesOf("123456789").data(), 9, 0xFFFFFFFF), 0x0376E6E7u);
    EXPECT_EQ(MD5_DigestString("abc"), "900150983cd24fb0d6963f7d28e17f72");
}

}  // namespace
