#pragma once

// The sprite benchmark's frame with its draw calls, as a yardstick for other work on the
// same machine. No screen may be showing.
double spriteFrameSeconds();
