#include "platform/RecycledMemory.h"

namespace platform {

std::pmr::memory_resource* recycledMemory() {
    constexpr size_t largestKept = 128 * 1024;  // bytes: a thousand particles

    // Never destroyed: static objects give theirs back at the very end.
    static auto* const pool = new std::pmr::unsynchronized_pool_resource(
        {.max_blocks_per_chunk = 0, .largest_required_pool_block = largestKept});
    return pool;
}

}  // namespace platform
