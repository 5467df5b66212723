#pragma once

#include <cstdint>

// What this process asks of its memory.
namespace Memory {

int64_t allocations();  // with `new`, by the calling thread so far
// Without what is freed but not given back yet. Textures count where the processor renders.
double residentMegabytes();

}  // namespace Memory
