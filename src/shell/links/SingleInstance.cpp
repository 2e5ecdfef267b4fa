#include "shell/links/SingleInstance.h"

#include "core/Logger.h"
#include "engine/DataFolder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <thread>

namespace warren {

namespace {

constexpr size_t LongestLink = 4096;

// The address of the socket. Its length is limited, so links can't be forwarded if the data folder has a very long
// path.
class SocketName {
public:
    SocketName() {
        const std::string name = (DataFolder::Path() / "running.socket").string();
        _isUsable = name.size() < sizeof(_address.sun_path);
        _address.sun_family = AF_UNIX;
        if (_isUsable)
            std::strcpy(_address.sun_path, name.c_str());
    }

    bool IsUsable() const { return _isUsable; }
    const sockaddr* Get() const { return reinterpret_cast<const sockaddr*>(&_address); }
    static constexpr socklen_t Size = sizeof(sockaddr_un);
    const char* Path() const { return _address.sun_path; }

private:
    sockaddr_un _address{};
    bool _isUsable = false;
};

int OpenSocket() {
    return socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
}

} // namespace

SingleInstance::SingleInstance() {
    std::error_code error;
    if (std::filesystem::create_directories(DataFolder::Path(), error))
        std::filesystem::permissions(DataFolder::Path(), std::filesystem::perms::owner_all, error);
    _lock = open((DataFolder::Path() / "running.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (_lock >= 0 && flock(_lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        _isFirst = false;
        return;
    }
    const SocketName name;
    if (_lock < 0 || !name.IsUsable())
        return;
    _socket = OpenSocket();
    unlink(name.Path()); // removes the socket of a game that crashed
    if (bind(_socket, name.Get(), SocketName::Size) != 0)
        Logger::Warn("SingleInstance", std::string("Links can't be forwarded: ") + std::strerror(errno));
}

SingleInstance::~SingleInstance() {
    if (_socket >= 0) {
        unlink(SocketName().Path());
        close(_socket);
    }
    if (_lock >= 0)
        close(_lock);
}

// Sends the link to the first game. Tries for up to a second, because that game may have started a moment ago.
void SingleInstance::HandOver(const std::string& link) const {
    constexpr int Attempts = 20;
    const SocketName name;
    const int out = OpenSocket();
    for (int i = 0; i < Attempts && name.IsUsable(); ++i) {
        if (sendto(out, link.data(), std::min(link.size(), LongestLink), 0, name.Get(), SocketName::Size) >= 0)
            break;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    close(out);
}

std::optional<std::string> SingleInstance::TakeLink() const {
    std::array<char, LongestLink> link{};
    const ssize_t length = _socket < 0 ? -1 : recv(_socket, link.data(), link.size(), 0);
    return length < 0 ? std::nullopt : std::optional(std::string(link.data(), static_cast<size_t>(length)));
}

} // namespace warren
