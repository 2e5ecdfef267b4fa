#pragma once

#include <condition_variable>
#include <cstdint>
#include <filesystem>
#include <mutex>

namespace warren {

// Waits until the writes to a file have reached the disk. Threads that wait at the same time share one flush, because
// each takes long.
class SharedSync {
public:
    SharedSync() = default;
    SharedSync(const SharedSync&) = delete;
    ~SharedSync();

    void Open(const std::filesystem::path& file);

    // Call this after writing. Returns a number for Wait().
    uint64_t Note();

    // Waits until everything that was written before the matching Note() is on disk. Throws a std::system_error if the
    // disk fails.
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
