#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace warren {

// Looks after the data while others use it: it tidies it and copies it when the first request comes and then once a
// day, copies it again once somebody has left for good, and for a last time at the end.
class MaintenanceThread {
public:
    using IsWanted = std::function<bool()>; // no longer, once others wait for the end
    using Work = std::function<void(const IsWanted&)>;

    MaintenanceThread(Work tidy, Work copy) : _tidy(std::move(tidy)), _copy(std::move(copy)) {}
    ~MaintenanceThread();

    void Begin();
    void CopyAgain();

private:
    void CareUntilEnd();

    using Clock = std::chrono::steady_clock;

    const Work _tidy;
    const Work _copy;
    std::once_flag _begun;
    std::thread _thread;
    std::mutex _mutex;
    std::condition_variable _isNeeded;
    Clock::duration _copyTime{0}; // of the last one
    bool _isCopyOld = false;
    std::atomic<bool> _isEnding = false;
};

} // namespace warren
