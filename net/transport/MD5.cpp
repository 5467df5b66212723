/*
 * Has MD5Data fill a local buffer, then copies that into the returned string.
 */
#include "net/transport/MD5.h"

#include <md5.h>

std::string MD5_DigestString(std::string_view bytes) {
    char digest[MD5_DIGEST_STRING_LENGTH];
    return MD5Data(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), digest);
}
