#include "engine/text/TextConversion.h"

#include <gtest/gtest.h>

namespace {

TEST(TextConversion, ReadsUtf8AndReplacesWhatIsMalformed) {
    struct {
        std::string_view text;
        std::u32string characters;
    } cases[] = {
        {"a\u00E9\uAC00\U0001F600", U"a\u00E9\uAC00\U0001F600"},
        {{"a\0b", 3}, U"a"},
        {"\x80z", U"?z"},
        {"\xEA\xB0z", U"??z"},  // cut short: the rest is read anew
        {"\xEA", U"?"},
        {"\xC1\x81z\xE0\x81\x81z\xF0\x80\x81\x81z", U"?z?z?z"},  // an "A" in too many bytes
        {"\xED\xA0\x80z\xEF\xBF\xBFz\xF4\x90\x80\x80z", U"?z?z?z"},
        {"\xF8\x88\x80\x80\x80z\xFC\x84\x80\x80\x80\x80z\xFFz", U"?z?z?z"},
    };
    for (const auto& c : cases) {
        std::u32string characters;
        std::string_view left = c.text;
        while (const char32_t character = XUTF8ToUCS_Convert::utf8codepoint(left)) characters += character;
        EXPECT_EQ(characters, c.characters) << testing::PrintToString(c.text);
    }
    EXPECT_EQ(XUTF8ToUCS_Convert::Convert("\uAC00\U0001F600!"), u"\uAC00?!");
}

TEST(TextConversion, WritesUtf8) {
    EXPECT_EQ(XUCSToUTF8_Convert::Convert(u"a\u007F\u0080\u07FF\u0800\uFFFD"),
              "a\u007F\u0080\u07FF\u0800\uFFFD");
    EXPECT_EQ(XUCSToUTF8_Convert::utf8fromcodepoint(0x10000), "\U00010000");
    EXPECT_EQ(XUCSToUTF8_Convert::utf8fromcodepoint(0x10FFFF), "\U0010FFFF");
    for (const char32_t none : {0xD800, 0xDFFF, 0xFFFE, 0xFFFF, 0x110000}) {
        EXPECT_EQ(XUCSToUTF8_Convert::utf8fromcodepoint(none), "?") << static_cast<int>(none);
    }
}

TEST(TextConversion, MapsCodePage949BothWays) {
    struct {
        char16_t unit;
        const char* code;
    } cases[] = {
        {u'~', "~"},          {0xAC00, "\xB0\xA1"},
        {0xAC02, "\x81\x41"},  // the first and the last of the additional syllables
        {0xD7A3, "\xC6\x52"}, {0x20AC, "\xA2\xE6"},
        {0x4F3D, "\xCA\xA1"}, {0xE000, "\xC9\xA1"},  // the user-defined characters
        {0xE05D, "\xC9\xFE"}, {0xE05E, "\xFE\xA1"},
        {0xE0BB, "\xFE\xFE"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(XUCSToAnsi_Convert::Convert({&c.unit, 1}), c.code) << static_cast<int>(c.unit);
        EXPECT_EQ(XAnsiToUCS_Convert::Convert(c.code), std::u16string(1, c.unit)) << static_cast<int>(c.unit);
    }

    std::u16string syllables;
    for (char16_t syllable = 0xAC00; syllable <= 0xD7A3; ++syllable) syllables += syllable;
    const std::string codes = XUCSToAnsi_Convert::Convert(syllables);
    EXPECT_EQ(codes.size(), 2 * syllables.size());
    EXPECT_EQ(XAnsiToUCS_Convert::Convert(codes), syllables);
}

TEST(TextConversion, EndsBeforeWhatCodePage949Lacks) {
    EXPECT_EQ(XUCSToAnsi_Convert::Convert(u"ab\u00F6c"), "ab");
    for (const char* text : {"ab\xC9\x41z", "ab\x80z", "ab\xFF\xA1z", "ab\xB0"}) {
        EXPECT_EQ(XAnsiToUCS_Convert::Convert(text), u"ab") << testing::PrintToString(text);
    }
}

}  // namespace
