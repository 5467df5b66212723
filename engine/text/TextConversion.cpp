/*
 * Converts between UTF-8, UCS-2 and code page 949. The two UTF-8 directions work by calculation,
 * one character at a time. The two code page directions look each unit up in a table that the
 * first use builds from iconv, and rely on split and join to turn bytes into units and back. In
 * that table 0 means no answer, which is why a translation ends at a zero unit as well as at an
 * unknown one.
 */
#include "engine/text/TextConversion.h"

#include <iconv.h>

#include <algorithm>
#include <array>
#include <cstdint>

#include "platform/Utf8.h"
#include "platform/services/Log.h"

namespace utf8 = platform::utf8;

namespace {

// The whole code page both ways; 0 where there is nothing.
struct Table {
    std::array<char16_t, 0x10000> toUCS{};
    std::array<char16_t, 0x10000> fromUCS{};

    Table() {
        for (char16_t ascii = 0; ascii < 0x80; ++ascii) add(ascii, ascii);
        addDoubleBytes();

        // The user-defined characters, which the C library leaves out.
        for (char16_t i = 0; i < 94; ++i) {
            // The 94 trail bytes 0xA1 to 0xFE of lead 0xC9 become U+E000 to U+E05D; those of lead
            // 0xFE follow up to U+E0BB.
            add(0xC9A1 + i, 0xE000 + i);
            add(0xFEA1 + i, 0xE05E + i);
        }
    }

private:
    void add(char16_t code, char16_t unit) {
        toUCS[code] = unit;
        fromUCS[unit] = code;
    }

    void addDoubleBytes() {
        const iconv_t converter = iconv_open("UTF-16LE", "CP949");
        if (converter == reinterpret_cast<iconv_t>(-1)) {
            platform::log(platform::LogPriority::Error, "TextConversion",
                          "The C library lacks code page 949");
            // The table then holds just ASCII and the user-defined characters, so other texts end
            // at their first Korean letter.
            return;
        }
        // Runs over every number in the range, including pairs that are no character; iconv turns
        // those down and their entries stay 0.
        for (int code = 0x8141; code <= 0xFEFE; ++code) {
            char bytes[] = {static_cast<char>(code >> 8), static_cast<char>(code)};
            char16_t unit = 0;
            char* from = bytes;
            // The bytes land directly in the unit, which is right on a little-endian machine, as
            // the target is UTF-16LE.
            char* to = reinterpret_cast<char*>(&unit);
            size_t fromLeft = sizeof bytes;
            size_t toLeft = sizeof unit;
            // 0 means converted without loss; an error or an approximate conversion adds nothing.
            if (iconv(converter, &from, &fromLeft, &to, &toLeft) == 0) add(static_cast<char16_t>(code), unit);
        }
        iconv_close(converter);
    }
};

const Table& table() {
    // Built once, even when several threads come first together, and only read afterwards.
    static const Table codePage;
    return codePage;
}

// Looks up each unit, up to the first one without an answer.
std::u16string translate(std::u16string_view text, const std::array<char16_t, 0x10000>& answers) {
    std::u16string result;
    for (const char16_t unit : text) {
        if (answers[unit] == 0) break;
        result += answers[unit];
    }
    return result;
}

}  // namespace

char32_t XUTF8ToUCS_Convert::utf8codepoint(std::string_view& text) {
    if (text.empty() || text[0] == '\0') return 0;
    return utf8::takeLetter(text).value_or('?');
}

std::u16string XUTF8ToUCS_Convert::Convert(std::string_view text) {
    std::u16string result;
    while (const char32_t character = utf8codepoint(text)) {
        result += character > 0xFFFF ? u'?' : static_cast<char16_t>(character);
    }
    return result;
}

std::string XUCSToUTF8_Convert::utf8fromcodepoint(char32_t character) {
    if (!utf8::isCharacter(character)) return "?";
    if (character < 0x80) return {static_cast<char>(character)};

    const auto lead = [=](int mark, int shift) { return static_cast<char>(mark | character >> shift); };
    const auto next = [=](int shift) { return static_cast<char>(0x80 | (character >> shift & 0x3F)); };
    if (character < 0x800) return {lead(0xC0, 6), next(0)};
    // U+AC00 becomes EA B0 80: the top four bits go into the lead byte, then six bits into each of
    // the other two.
    if (character < 0x10000) return {lead(0xE0, 12), next(6), next(0)};
    return {lead(0xF0, 18), next(12), next(6), next(0)};
}

std::string XUCSToUTF8_Convert::Convert(std::u16string_view text) {
    std::string result;
    for (const char16_t unit : text) result += utf8fromcodepoint(unit);
    return result;
}

std::string XUCSToAnsi_Convert::Convert(std::u16string_view text) {
    return CodePage949::join(translate(text, table().fromUCS));
}

std::u16string XAnsiToUCS_Convert::Convert(std::string_view text) {
    return translate(CodePage949::split(text), table().toUCS);
}

std::u16string CodePage949::split(std::string_view text) {
    std::u16string characters;
    for (size_t i = 0; i < text.size(); ++i) {
        // Through uint8_t, since a signed char would make bytes from 0x80 on negative.
        char16_t character = static_cast<uint8_t>(text[i]);
        // The bytes 41 B0 A1 give the units 0x41 and 0xB0A1. A lead byte at the very end has no
        // partner and stays a unit of its own.
        if (character >= 0x80 && i + 1 < text.size()) {
            character = character << 8 | static_cast<uint8_t>(text[++i]);
        }
        characters += character;
    }
    return characters;
}

std::string CodePage949::join(std::u16string_view characters) {
    std::string text;
    for (const char16_t character : characters) {
        // The size of the unit alone tells whether split had joined two bytes, so a lone lead byte
        // comes back as one.
        if (character > 0xFF) text += static_cast<char>(character >> 8);
        text += static_cast<char>(character);
    }
    return text;
}
