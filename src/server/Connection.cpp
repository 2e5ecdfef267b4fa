#include "server/Connection.h"

#include "server/Network.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <climits>
#include <linux/sockios.h>
#include <poll.h>
#include <string_view>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

namespace warren {

using std::chrono::milliseconds;

Connection::Connection(int socket, int stopping, milliseconds silence)
    : _socket(socket), _stopping(stopping), _silence(silence) {}

// Receives the rest of a body that wasn't read. Closing the socket before that could destroy the response on its way to
// the client.
Connection::~Connection() {
    std::array<char, 4096> rest;
    ::shutdown(_socket, SHUT_WR);
    while (read(rest.data(), rest.size()) > 0) {
    }
    ::close(_socket);
}

bool Connection::ReceiveHead(milliseconds time) {
    constexpr size_t Longest = 16 << 10;
    constexpr std::string_view End = "\r\n\r\n";
    const auto deadline = std::chrono::steady_clock::now() + time;
    std::array<char, 4096> part;
    size_t end = 0;
    while ((end = _received.find(End)) == _received.npos) {
        const auto left = std::chrono::ceil<milliseconds>(deadline - std::chrono::steady_clock::now());
        if (_received.size() > Longest || left <= milliseconds(0) || !Wait(POLLIN, left))
            return false;
        const ssize_t count = ::recv(_socket, part.data(), part.size(), 0);
        if (count <= 0)
            return false;
        _received.append(part.data(), static_cast<size_t>(count));
    }
    _headSize = end + End.size();
    HideRanges();
    return true;
}

// Renames Range headers, so that clients always get the whole response. The HTTP library would need megabytes of stack
// to parse a long list of ranges.
void Connection::HideRanges() {
    constexpr std::string_view Name = "\nrange";
    const auto lower = [](unsigned char letter) { return static_cast<char>(std::tolower(letter)); };
    const auto end = _received.begin() + static_cast<ptrdiff_t>(_headSize);
    for (auto begin = _received.begin(); begin != end;) {
        const auto found = std::ranges::search(begin, end, Name.begin(), Name.end(), {}, lower);
        begin = found.end();
        if (!found.empty())
            found[1] = '-';
    }
}

void Connection::ExpectBody(size_t size) {
    const size_t received = std::min(size, _received.size() - _headSize);
    _received.resize(_headSize + received); // drops a second request that was sent along
    _unreceived = size - received;
}

bool Connection::Wait(short event, milliseconds time) const {
    std::array<pollfd, 2> either{{{_socket, event, 0}, {_stopping, POLLIN, 0}}};
    ::poll(either.data(), either.size(), static_cast<int>(time.count()));
    const bool isStopping = either[1].revents != 0;
    return either[0].revents != 0 && !(isStopping && event == POLLIN);
}

bool Connection::is_readable() const {
    return _position < _received.size() || Wait(POLLIN, _silence);
}

// A socket counts as writable once a third of its buffer is free. That can take a slow client longer than the allowed
// silence, so this goes on waiting as long as the client receives anything.
bool Connection::is_writable() const {
    for (int before = INT_MAX, untaken = 0; !Wait(POLLOUT, _silence); before = untaken) {
        ::ioctl(_socket, SIOCOUTQ, &untaken);
        if (untaken >= before)
            return false;
    }
    return true;
}

ssize_t Connection::read(char* bytes, size_t count) {
    if (_position < _received.size()) {
        const size_t part = _received.copy(bytes, count, _position);
        _position += part;
        return static_cast<ssize_t>(part);
    }
    const size_t most = std::min(count, _unreceived);
    const ssize_t received = most > 0 && Wait(POLLIN, _silence) ? ::recv(_socket, bytes, most, 0) : -1;
    _unreceived -= static_cast<size_t>(std::max<ssize_t>(received, 0));
    return received;
}

ssize_t Connection::write(const char* bytes, size_t count) {
    return is_writable() ? ::send(_socket, bytes, count, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
}

void Connection::get_remote_ip_and_port(std::string& ip, int&) const {
    ip = Network::OfClient(_socket);
}

} // namespace warren
