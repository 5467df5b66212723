/*
 * Keeps a queue under a mutex, which runNextFrame fills and runWaiting empties.
 */
#include "platform/GameThread.h"

#include <mutex>
#include <utility>
#include <vector>

namespace platform::GameThread {
namespace {

std::mutex mutex;
std::vector<std::function<void()>> waiting;

}  // namespace

void runNextFrame(std::function<void()> task) {
    std::lock_guard lock(mutex);
    waiting.push_back(std::move(task));
}

void runWaiting() {
    std::vector<std::function<void()>> tasks;
    {
        std::lock_guard lock(mutex);
        // Taken out in one swap and run after the lock is gone: a task that calls runNextFrame
        // would otherwise lock the mutex twice.
        tasks.swap(waiting);
    }
    for (const auto& task : tasks) task();
}

}  // namespace platform::GameThread
