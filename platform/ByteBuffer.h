#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

// The content of a file, a packet or a stored value.
using ByteBuffer = std::vector<uint8_t>;

// Bytes that stay for as long as somebody keeps their owner.
struct SharedBytes {
    std::span<const uint8_t> bytes;
    std::shared_ptr<const void> owner = nullptr;
};
