#include "server/Connection.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>

namespace warren {

bool Connection::WaitForRequest(std::chrono::milliseconds idleTime, std::chrono::milliseconds requestTime) {
    _deadline = Clock::now() + idleTime;
    if (_position == _size && !Fill())
        return false;
    _deadline = Clock::now() + requestTime;
    return true;
}

void Connection::Refuse(int status, const std::string& reason) {
    write_format("HTTP/1.1 %d %s\r\nConnection: close\r\nContent-Length: 0\r\n\r\n", status, reason.c_str());
    ::shutdown(_socket, SHUT_WR);
    // To close while bytes are unread would reset the connection, and the answer with it.
    _deadline = std::min(_deadline, Clock::now() + std::chrono::seconds(1));
    while (Clock::now() < _deadline && Fill()) {
    }
}

ssize_t Connection::read(char* bytes, size_t count) {
    if (_position == _size && !Fill())
        return -1;
    const size_t part = std::min(count, _size - _position);
    std::memcpy(bytes, _buffer.data() + _position, part);
    _position += part;
    return static_cast<ssize_t>(part);
}

ssize_t Connection::write(const char* bytes, size_t count) {
    if (!Wait(Writable, _deadline))
        return -1;
    return ::send(_socket, bytes, count, MSG_NOSIGNAL | MSG_DONTWAIT);
}

bool Connection::Fill() {
    if (!Wait(Readable, _deadline))
        return false;
    const ssize_t count = ::recv(_socket, _buffer.data(), _buffer.size(), 0);
    _position = 0;
    _size = count > 0 ? static_cast<size_t>(count) : 0;
    return count > 0;
}

bool Connection::Wait(Readiness readiness, Clock::time_point until) const {
    pollfd waiting{_socket, static_cast<short>(readiness == Readable ? POLLIN : POLLOUT), 0};
    int result = 0;
    do {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(until - Clock::now()).count();
        result = ::poll(&waiting, 1, static_cast<int>(std::clamp<int64_t>(left, 0, 60'000)));
    } while (result < 0 && errno == EINTR);
    return result > 0;
}

void Connection::get_local_ip_and_port(std::string&, int& port) const {
    sockaddr_storage address{};
    socklen_t length = sizeof address;
    if (::getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &length) != 0)
        return;
    const bool isV6 = address.ss_family == AF_INET6;
    port = ntohs(isV6 ? reinterpret_cast<const sockaddr_in6&>(address).sin6_port
                      : reinterpret_cast<const sockaddr_in&>(address).sin_port);
}

} // namespace warren
