#include "server/MaintenanceThread.h"

#include <ctime>

namespace warren {

namespace {

// Time since the computer was started, including sleep. Unlike std::chrono::steady_clock, it makes a day pass on a
// computer that is awake for an hour a day.
std::chrono::seconds Uptime() {
    timespec time{};
    ::clock_gettime(CLOCK_BOOTTIME, &time);
    return std::chrono::seconds(time.tv_sec);
}

} // namespace

// Makes a last backup, so that nothing is lost if the file turns out to be damaged at the next start. Skips it if
// backups take long, so that the server stops soon.
MaintenanceThread::~MaintenanceThread() {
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

void MaintenanceThread::Begin() {
    std::call_once(_begun, [this] { _thread = std::thread([this] { RunUntilEnd(); }); });
}

void MaintenanceThread::CopyAgain() {
    {
        const std::lock_guard lock(_mutex);
        _isCopyOld = true;
    }
    _isNeeded.notify_all();
}

// After each backup, waits ten times as long as the backup took. Each deleted account needs a new backup, so otherwise
// frequent deletions could keep the thread busy all the time.
void MaintenanceThread::RunUntilEnd() {
    constexpr int RestFactor = 10;
    const IsWanted isWanted = [this] { return !_isEnding; };
    std::chrono::seconds nextDay = Uptime();
    const auto isNeeded = [&] { return _isEnding || _isCopyOld || Uptime() >= nextDay; };
    std::unique_lock lock(_mutex);
    while (!_isEnding) {
        _isCopyOld = false;
        lock.unlock();
        if (const std::chrono::seconds now = Uptime(); now >= nextDay) {
            nextDay = now + std::chrono::days(1);
            _tidy(isWanted);
        }
        const Clock::time_point begin = Clock::now();
        _copy(isWanted);
        const Clock::time_point end = Clock::now();
        _copyTime = end - begin;
        lock.lock();
        _isNeeded.wait_until(lock, end + RestFactor * _copyTime, [this] { return _isEnding.load(); });
        while (!isNeeded())
            _isNeeded.wait_for(lock, std::chrono::hours(1));
    }
}

} // namespace warren
