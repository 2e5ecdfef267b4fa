#pragma once

#include "server/Refusal.h"

#include <condition_variable>
#include <mutex>

namespace warren {

// For what takes much memory or time: only so many do it at once, some wait, and the others are refused. It is locked
// like a mutex.
class Places {
public:
    Places(int count, int mostWaiting) : _free(count), _mostWaiting(mostWaiting) {}

    void lock() {
        std::unique_lock guard(_mutex);
        if (_free == 0 && _waiting >= _mostWaiting)
            throw Refusal{429, "Errors/TOO_MANY_TRIES"};
        ++_waiting;
        _isFree.wait(guard, [this] { return _free > 0; });
        --_waiting;
        --_free;
    }

    void unlock() {
        {
            const std::lock_guard guard(_mutex);
            ++_free;
        }
        _isFree.notify_one();
    }

private:
    std::mutex _mutex;
    std::condition_variable _isFree;
    int _free;
    int _waiting = 0;
    const int _mostWaiting;
};

} // namespace warren
