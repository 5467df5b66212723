/*
 * Runs the virtual run on a pthread; started makes sure each thread is joined once, and result
 * keeps its value for later joins.
 */
#include "engine/files/KSThread.h"

int KSThread::start() {
    join();

    const auto work = [](void* self) -> void* {
        auto* const worker = static_cast<KSThread*>(self);
        worker->result = worker->run();
        return nullptr;
    };
    const int error = pthread_create(&thread, nullptr, work, this);
    started = error == 0;
    return error;
}

int KSThread::join() {
    if (started) pthread_join(thread, nullptr);
    started = false;
    return result;
}
