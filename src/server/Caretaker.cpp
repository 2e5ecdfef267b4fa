#include "server/Caretaker.h"

namespace warren {

// Most damage is found at the next start, and then nothing that was played is missing in the copy. One of very much
// data would hold up whoever stops the server: then that of the day has to do.
Caretaker::~Caretaker() {
    if (!_thread.joinable())
        return;
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _isNeeded.notify_all();
    _thread.join();
    constexpr std::chrono::seconds LongestWait{3};
    if (_copyTime < LongestWait)
        _copy([end = Clock::now() + LongestWait] { return Clock::now() < end; });
}

void Caretaker::Begin() {
    std::call_once(_begun, [this] { _thread = std::thread([this] { CareUntilEnd(); }); });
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
void Caretaker::CareUntilEnd() {
    constexpr int Rests = 10;
    const IsWanted isWanted = [this] { return !_isEnding; };
    Clock::time_point nextDay = Clock::now();
    std::unique_lock lock(_mutex);
    while (!_isEnding) {
        _isCopyOld = false;
        lock.unlock();
        Clock::time_point begin = Clock::now();
        if (begin >= nextDay) {
            _tidy(isWanted);
            nextDay = begin + std::chrono::days(1);
            begin = Clock::now();
        }
        _copy(isWanted);
        const Clock::time_point end = Clock::now();
        _copyTime = end - begin;
        lock.lock();
        _isNeeded.wait_until(lock, end + Rests * _copyTime, [this] { return _isEnding.load(); });
        _isNeeded.wait_until(lock, nextDay, [this] { return _isEnding || _isCopyOld; });
    }
}

} // namespace warren
