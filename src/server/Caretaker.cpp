#include "server/Caretaker.h"

#include <chrono>

namespace warren {

// Most damage is found at the next start, and then nothing that was played is missing in the copy.
Caretaker::~Caretaker() {
    if (!_thread.joinable())
        return;
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _isNeeded.notify_all();
    _thread.join();
    _copy();
}

void Caretaker::Begin() {
    std::call_once(_begun, [this] { _thread = std::thread([this] { Work(); }); });
}

void Caretaker::CopyAgain() {
    {
        const std::lock_guard lock(_mutex);
        _isCopyOld = true;
    }
    _isNeeded.notify_all();
}

// By a clock that nobody sets. After each copy it rests much longer than that took: somebody may come and leave without
// end.
void Caretaker::Work() {
    using Clock = std::chrono::steady_clock;
    constexpr int Rests = 10;
    Clock::time_point nextDay = Clock::now();
    std::unique_lock lock(_mutex);
    while (!_isEnding) {
        _isCopyOld = false;
        lock.unlock();
        const Clock::time_point begin = Clock::now();
        if (begin >= nextDay) {
            _tidy();
            nextDay = begin + std::chrono::days(1);
        }
        _copy();
        const Clock::time_point end = Clock::now();
        lock.lock();
        _isNeeded.wait_until(lock, end + Rests * (end - begin), [this] { return _isEnding; });
        _isNeeded.wait_until(lock, nextDay, [this] { return _isEnding || _isCopyOld; });
    }
}

} // namespace warren
