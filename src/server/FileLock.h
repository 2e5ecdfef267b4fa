#pragma once

#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>

namespace warren {

// Tells programs of each other while they share a file.
class FileLock {
public:
    FileLock() = default;
    explicit FileLock(const std::filesystem::path& file)
        : _descriptor(::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        Share();
    }
    FileLock(const FileLock&) = delete;
    ~FileLock() {
        if (_descriptor >= 0)
            ::close(_descriptor);
    }

    void Share() const { ::flock(_descriptor, LOCK_SH); }

    // False while another program has its share.
    bool TakeAlone() const {
        const bool isAlone = ::flock(_descriptor, LOCK_EX | LOCK_NB) == 0;
        if (!isAlone)
            Share(); // to ask for more may have cost it
        return isAlone;
    }

private:
    int _descriptor = -1;
};

} // namespace warren
