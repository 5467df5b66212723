#pragma once

#include <string>
#include <string_view>

// The MD5 digest of the bytes as 32 lower-case hexadecimal digits.
std::string MD5_DigestString(std::string_view bytes);
