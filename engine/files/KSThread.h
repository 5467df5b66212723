#pragma once

#include <pthread.h>

// Work on a thread of its own. A class whose run uses its own members joins in its
// destructor, before they go.
class KSThread {
public:
    KSThread() = default;
    virtual ~KSThread() = default;
    KSThread(const KSThread&) = delete;
    KSThread& operator=(const KSThread&) = delete;

    // Waits for the end of earlier work. 0, or the error number when no thread can be made.
    int start();
    // Waits for the end of run and returns its result, again when asked again.
    int join();

protected:
    virtual int run() { return 0; }

private:
    pthread_t thread{};
    bool started = false;
    int result = 0;
};
