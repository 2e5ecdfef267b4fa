#include "backend/Worker.h"

#include "engine/PerGame.h"

#include <cstdlib>
#include <openssl/crypto.h>

namespace warren {

// The worker outlives `main`: the program ends only when all jobs are done.
Worker& Worker::Instance() {
    static PerGame<Worker> worker;
    return *worker;
}

Worker::Worker() {
    // Exit handlers run in reverse order. OpenSSL must register its own first, because the last jobs may still use it.
    OPENSSL_init_crypto(0, nullptr);
    std::atexit([] { Instance().Await(); });
}

void Worker::Add(Job job) {
    const std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(job));
    if (!_thread.joinable())
        _thread = std::thread([this] { Work(); });
    _hasWork.notify_one();
}

void Worker::Work() {
    std::unique_lock lock(_mutex);
    for (;;) {
        _hasWork.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
        if (_waiting.empty())
            return;
        Job job = std::move(_waiting.front());
        _waiting.pop_front();
        lock.unlock();
        job.run();
        job.run = {}; // destroys the captured values on this thread, so that the main thread needn't
        lock.lock();
        _done.push_back(std::move(job));
    }
}

void Worker::Deliver() {
    std::vector<Job> done;
    {
        const std::lock_guard lock(_mutex);
        done.swap(_done);
    }
    for (const Job& job : done)
        job.tell();
}

void Worker::Finish() {
    while (_thread.joinable()) {
        Await();
        Deliver(); // completes the tasks of the jobs, which may add more jobs
    }
}

// Ends the thread after the last job. The next job starts a new one.
void Worker::Await() {
    if (!_thread.joinable())
        return;
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
        _hasWork.notify_one();
    }
    _thread.join();
    _isEnding = false;
}

} // namespace warren
