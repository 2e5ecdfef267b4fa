#include "backend/Worker.h"

#include <cstdlib>
#include <openssl/crypto.h>

namespace warren {

// Never destroyed, only ended: whatever a job uses is still there then.
Worker& Worker::Instance() {
    static Worker& worker = *new Worker();
    return worker;
}

Worker::Worker() {
    OPENSSL_init_crypto(0, nullptr); // cleans up at the program's end too, and must do so after us
    _thread = std::thread([this] { Work(); });
    std::atexit([] { Instance().Finish(); });
}

void Worker::Add(Job job) {
    const std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(job));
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
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
        _hasWork.notify_one();
    }
    _thread.join();
}

} // namespace warren
