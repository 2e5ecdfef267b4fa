#pragma once

#include <csignal>
#include <sys/resource.h>

namespace warren {

// Limits the size of files that this process writes. Writing more fails as it does when the disk is full.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) : _oldHandler(std::signal(SIGXFSZ, SIG_IGN)) {
        ::getrlimit(RLIMIT_FSIZE, &_old);
        const rlimit limit{bytes, _old.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &limit);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;
    ~FullDisk() {
        ::setrlimit(RLIMIT_FSIZE, &_old);
        std::signal(SIGXFSZ, _oldHandler);
    }

private:
    void (*_oldHandler)(int);
    rlimit _old;
};

} // namespace warren
