#pragma once

#include <condition_variable>
#include <mutex>

namespace warren {

// For what takes much memory: only so many do it at a time, the others wait. It is locked like a mutex.
class Places {
public:
    explicit Places(int count) : _free(count) {}

    void lock() {
        std::unique_lock guard(_mutex);
        _isFree.wait(guard, [this] { return _free > 0; });
        --_free;
    }

    bool try_lock() {
        const std::lock_guard guard(_mutex);
        if (_free == 0)
            return false;
        --_free;
        return true;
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
};

} // namespace warren
