#pragma once

#include <array>
#include <cstdint>

// The CRC-32 that takes the highest bit first, without a final inversion. Files
// are guarded by another one: KSFile::crc32.
class CCrc32 {
public:
    static uint32_t GetCrc32(const uint8_t* data, uint32_t length, uint32_t start);

private:
    static const std::array<uint32_t, 256> ms_adwCrc32Table;
};
