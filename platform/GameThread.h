#pragma once

#include <functional>

// Work handed from any thread to the game's own, which runs it before its next
// frame in the order of arrival. Outside services answer through it, so never
// from inside the call that asked them.
namespace platform::GameThread {

void runNextFrame(std::function<void()> task);

// Runs what is waiting; a task that hands in another one leaves it for the next frame.
void runWaiting();

}  // namespace platform::GameThread
