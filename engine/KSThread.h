#pragma once

#include <pthread.h>

// Work on a thread of its own.
class KSThread {
public:
    KSThread() = default;
    virtual ~KSThread() = default;
    KSThread(const KSThread&) = delete;
    KSThread& operator=(const KSThread&) = delete;

    // 0, or the error number when no thread can be made.
    int start();
    // Waits for the end of run and returns its result.
    int join();

protected:
    virtual int run() { return 0; }

private:
    pthread_t thread{};
    bool started = false;
    int result = 0;
};
