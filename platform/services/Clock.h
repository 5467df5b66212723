#pragma once

#include <cstdint>

// The one source of time: dates, press times and random seeds all come from here,
// so that a run without a display can be repeated exactly.
namespace platform::Clock {

// Microseconds since 1970-01-01 00:00 UTC.
int64_t now();

// From now on the clock stands at this instant and moves only with advance().
void stopAt(int64_t microseconds);
void advance(int64_t microseconds);

}  // namespace platform::Clock
