#pragma once

#include <string>
#include <string_view>

// What another player wrote, made fit to be drawn: one line of sound UTF-8 whose angle
// brackets start no tag. A text of more letters ends with the last of them and "...".
// The result is never empty, since an empty text would show the art's own.
std::string plainText(std::string_view text, int mostLetters);
