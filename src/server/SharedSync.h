#pragma once

#include <condition_variable>
#include <cstdint>
#include <filesystem>
#include <mutex>

namespace warren {

// Waits until what was written into a file has reached the disk. That takes long, so all who wait share one go.
class SharedSync {
public:
    SharedSync() = default;
    SharedSync(const SharedSync&) = delete;
    ~SharedSync();

    void Open(const std::filesystem::path& file);

    // Something has been written. Gives what to wait for.
    uint64_t Note();

    // Throws a std::system_error when the disk fails.
    void Wait(uint64_t note);

private:
    std::mutex _mutex;
    std::condition_variable _isDone;
    int _file = -1;
    uint64_t _noted = 0;
    uint64_t _synced = 0;
    bool _isSyncing = false;
};

} // namespace warren
