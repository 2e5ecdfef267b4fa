#pragma once

#include "backend/records/ServerStatus.h"
#include "server/Refusal.h"

#include <condition_variable>
#include <cstdint>
#include <mutex>

namespace warren {

// Semaphore that lets some threads work at the same time, and the others wait in order of arrival:
//
//     const std::lock_guard turn(semaphore);
class FairSemaphore {
public:
    explicit FairSemaphore(uint64_t atOnce) : _admitted(atOnce) {}

    // Throws a refusal once the server stops.
    void lock() {
        std::unique_lock lock(_mutex);
        const uint64_t number = _arrived++;
        _hasChanged.wait(lock, [&] { return number < _admitted || _isStopped; });
        if (_isStopped)
            throw Refusal{ServerStatus::UnderMaintenance, "Errors/UNDER_MAINTENANCE"};
    }

    bool try_lock() {
        const std::lock_guard lock(_mutex);
        const bool isFree = _arrived < _admitted;
        _arrived += isFree ? 1 : 0;
        return isFree;
    }

    void unlock() {
        const std::lock_guard lock(_mutex);
        ++_admitted;
        _hasChanged.notify_all();
    }

    void Stop() {
        const std::lock_guard lock(_mutex);
        _isStopped = true;
        _hasChanged.notify_all();
    }

private:
    std::mutex _mutex;
    std::condition_variable _hasChanged;
    uint64_t _arrived = 0;  // threads that have arrived so far
    uint64_t _admitted = 0; // how many threads may begin, in order of arrival; later ones wait
    bool _isStopped = false;
};

} // namespace warren
