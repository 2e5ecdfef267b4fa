#include "backend/Worker.h"

#include "engine/PerGame.h"

#include <cstdlib>
#include <openssl/crypto.h>

namespace warren {

// Not destroyed at the program's end: where nobody has finished the jobs before `main` returned, they are done after
// that.
Worker& Worker::Instance() {
    static PerGame<Worker> worker;
    return *worker;
}

Worker::Worker() {
    OPENSSL_init_crypto(0, nullptr); // cleans up at the program's end too, and must do so after us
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
        job.run = {}; // what it holds goes here, not on the main thread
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
        Deliver(); // which may give more to do
    }
}

// The next job begins another thread.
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
