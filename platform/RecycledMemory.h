#pragma once

#include <memory_resource>

namespace platform {

// For what comes and goes from frame to frame. It keeps all that is given back, so it
// allocates only when more is in use than ever before. For the game's thread alone.
std::pmr::memory_resource* recycledMemory();

}  // namespace platform
