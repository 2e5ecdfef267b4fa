#include "server/SharedSync.h"

#include <cerrno>
#include <fcntl.h>
#include <system_error>
#include <unistd.h>

namespace warren {

SharedSync::~SharedSync() {
    if (_file >= 0)
        ::close(_file);
}

void SharedSync::Open(const std::filesystem::path& file) {
    std::unique_lock lock(_mutex);
    _isDone.wait(lock, [this] { return !_isSyncing; });
    if (_file >= 0)
        ::close(_file);
    _file = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
}

uint64_t SharedSync::Note() {
    const std::lock_guard lock(_mutex);
    return ++_noted;
}

void SharedSync::Wait(uint64_t note) {
    std::unique_lock lock(_mutex);
    while (_synced < note) {
        if (_isSyncing) {
            _isDone.wait(lock);
            continue;
        }
        _isSyncing = true;
        const uint64_t noted = _noted;
        const int file = _file;
        lock.unlock();
        const int error = ::fdatasync(file) == 0 ? 0 : errno;
        lock.lock();
        _isSyncing = false;
        if (error == 0)
            _synced = noted;
        _isDone.notify_all();
        if (error != 0)
            throw std::system_error(error, std::generic_category(), "the data can't be saved");
    }
}

} // namespace warren
