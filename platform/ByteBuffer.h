#pragma once

#include <cstdint>
#include <vector>

// The content of a file, a packet or a stored value.
using ByteBuffer = std::vector<uint8_t>;
