/*
 * Rebuilds the text letter by letter from decoded characters, swapping angle brackets for
 * look-alikes and control characters for blanks.
 */
#include "engine/text/PlainText.h"

#include "engine/text/TextConversion.h"

namespace {

char32_t harmless(char32_t letter) {
    if (letter == U'<') return U'〈';
    if (letter == U'>') return U'〉';
    return letter < U' ' ? U' ' : letter;
}

}  // namespace

std::string plainText(std::string_view text, int mostLetters) {
    std::string plain;
    for (int letters = 0; const char32_t letter = XUTF8ToUCS_Convert::utf8codepoint(text); ++letters) {
        // Tested only when a further letter exists, so exactly mostLetters letters get no dots.
        if (letters == mostLetters) return plain + "...";
        plain += XUCSToUTF8_Convert::utf8fromcodepoint(harmless(letter));
    }
    return plain.empty() ? " " : plain;
}
