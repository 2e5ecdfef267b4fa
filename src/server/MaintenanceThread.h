#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace warren {

// Cleans up and backs up the data at the first request, and then once a day. Also makes a backup after an account was
// deleted, and when the server stops.
class MaintenanceThread {
public:
    using IsWanted = std::function<bool()>; // returns false once the server stops
    using Work = std::function<void(const IsWanted&)>;

    MaintenanceThread(Work tidy, Work copy) : _tidy(std::move(tidy)), _copy(std::move(copy)) {}
    ~MaintenanceThread();

    void Begin();
    void CopyAgain();

private:
    void RunUntilEnd();

    using Clock = std::chrono::steady_clock;

    const Work _tidy;
    const Work _copy;
    std::once_flag _begun;
    std::thread _thread;
    std::mutex _mutex;
    std::condition_variable _isNeeded;
    Clock::duration _copyTime{0}; // duration of the last backup
    bool _isCopyOld = false;
    std::atomic<bool> _isEnding = false;
};

} // namespace warren
