#include <cstdlib>

// The sanitizers' leak check at the end of a test crashes now and then over the
// graphics driver: over its worker threads, and over the thread-local memory of the
// libraries that it loads.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

namespace {

[[maybe_unused]] const bool prepared =
    setenv("LP_NUM_THREADS", "0", 0) == 0 && setenv("MESA_SHADER_CACHE_DISABLE", "true", 0) == 0;

}  // namespace
