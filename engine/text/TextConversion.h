#pragma once

#include <string>
#include <string_view>

// Texts between UTF-8, UCS-2 and the Korean code page 949, here called Ansi.
// A conversion never fails: it replaces what it can't express, or ends before it.

namespace XUTF8ToUCS_Convert {

// Takes one character off the front of the text: "?" for a malformed one, 0 at the
// end or at a zero byte, which stays.
char32_t utf8codepoint(std::string_view& text);
// "?" for each character above U+FFFF.
std::u16string Convert(std::string_view text);

}  // namespace XUTF8ToUCS_Convert

namespace XUCSToUTF8_Convert {

// "?" for what is no character.
std::string utf8fromcodepoint(char32_t character);
std::string Convert(std::u16string_view text);

}  // namespace XUCSToUTF8_Convert

// Both end before the first character that the code page lacks.
namespace XUCSToAnsi_Convert {
std::string Convert(std::u16string_view text);
}
namespace XAnsiToUCS_Convert {
std::u16string Convert(std::string_view text);
}

// Code page 949 text as a unit for each character, a double byte as lead << 8 | trail,
// so that no search begins or ends within one.
namespace CodePage949 {
std::u16string split(std::string_view text);
std::string join(std::u16string_view characters);
}  // namespace CodePage949
