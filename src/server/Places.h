#pragma once

#include <cstddef>
#include <semaphore>

namespace warren {

// A lock that so many can have at once.
class Places {
public:
    explicit Places(ptrdiff_t count) : _free(count) {}

    void lock() { _free.acquire(); }
    bool try_lock() { return _free.try_acquire(); }
    void unlock() { _free.release(); }

private:
    std::counting_semaphore<> _free;
};

} // namespace warren
