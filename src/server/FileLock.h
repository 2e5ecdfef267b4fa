#pragma once

#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>

namespace warren {

// Lock on a file that several programs use. Each of them holds a shared lock. A program that needs the file for itself
// tries to get an exclusive one:
//
//     const std::unique_lock alone(users, std::try_to_lock);
//     if (alone) ...
class FileLock {
public:
    explicit FileLock(const std::filesystem::path& file)
        : _descriptor(::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        unlock();
    }
    FileLock(const FileLock&) = delete;
    ~FileLock() {
        if (_descriptor >= 0)
            ::close(_descriptor);
    }

    void lock() { ::flock(_descriptor, LOCK_EX); }
    bool try_lock() {
        const bool isAlone = ::flock(_descriptor, LOCK_EX | LOCK_NB) == 0;
        if (!isAlone)
            unlock(); // takes the shared lock again, which the failed attempt may have given up
        return isAlone;
    }
    void unlock() { ::flock(_descriptor, LOCK_SH); }

private:
    int _descriptor = -1;
};

} // namespace warren
