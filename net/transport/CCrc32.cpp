/*
 * Computes the checksum a byte at a time from a table built at compile time; a result passed as
 * the next start continues it over split data.
 */
#include "net/transport/CCrc32.h"

#include <span>

constexpr std::array<uint32_t, 256> CCrc32::ms_adwCrc32Table = [] {
    std::array<uint32_t, 256> table{};
    for (uint32_t i = 0; i < table.size(); ++i) {
        uint32_t crc = i << 24;
        // For i = 1, seven shifts reach 0x80000000 and the eighth gives 0x04C11DB7.
        for (int bit = 0; bit < 8; ++bit) crc = crc & 0x80000000 ? crc << 1 ^ 0x04C11DB7 : crc << 1;
        table[i] = crc;
    }
    return table;
}();

uint32_t CCrc32::GetCrc32(const uint8_t* data, uint32_t length, uint32_t start) {
    uint32_t crc = start;
    for (const uint8_t byte : std::span(data, length)) crc = crc << 8 ^ ms_adwCrc32Table[crc >> 24 ^ byte];
    return crc;
}
