#include <cstdlib>

namespace {

// Keeps the software renderer on the test's own thread: the leak check at the end of
// a test now and then crashes over a worker thread of the graphics driver.
[[maybe_unused]] const bool prepared =
    setenv("LP_NUM_THREADS", "0", 0) == 0 && setenv("MESA_SHADER_CACHE_DISABLE", "true", 0) == 0;

}  // namespace
