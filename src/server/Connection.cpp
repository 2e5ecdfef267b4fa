#include "server/Connection.h"

#include "server/Network.h"

#include <cctype>
#include <netinet/in.h>
#include <string_view>
#include <sys/socket.h>
#include <unistd.h>

namespace warren {

Connection::Connection(int socket, int ending, std::chrono::milliseconds silence, std::chrono::milliseconds head)
    : _socket(socket), _ending(ending), _silence(silence), _endOfHead(std::chrono::steady_clock::now() + head) {}

Connection::~Connection() {
    std::array<char, 4096> rest;
    ::shutdown(_socket, SHUT_WR);
    _silence = std::min(_silence, std::chrono::milliseconds(1000));
    while (read(rest.data(), rest.size()) > 0) {
    }
    ::close(_socket);
}

bool Connection::Wait(short event) const {
    using std::chrono::milliseconds;
    milliseconds patience = _silence;
    if (_isHead && event == POLLIN) {
        const auto left = std::chrono::ceil<milliseconds>(_endOfHead - std::chrono::steady_clock::now());
        if (left <= milliseconds::zero())
            return false;
        patience = std::min(patience, left);
    }
    std::array<pollfd, 2> either{{{_socket, event, 0}, {_ending, POLLIN, 0}}};
    const bool isOver = ::poll(either.data(), either.size(), static_cast<int>(patience.count())) <= 0;
    return !isOver && either[0].revents != 0 && (event == POLLOUT || either[1].revents == 0);
}

ssize_t Connection::read(char* bytes, size_t count) {
    if (_position == _size && _expected > 0) {
        const ssize_t received = Wait(POLLIN) ? ::recv(_socket, _buffer.data(), _buffer.size(), 0) : 0;
        _position = 0;
        _size = static_cast<size_t>(std::max<ssize_t>(received, 0));
    }
    const size_t part = std::min({count, _size - _position, _expected});
    if (part == 0)
        return -1;
    std::copy_n(_buffer.data() + _position, part, bytes);
    _position += part;
    _expected -= part;
    if (_isHead)
        std::for_each_n(bytes, part, [this](char& letter) { HideRange(letter); });
    return static_cast<ssize_t>(part);
}

// Everybody gets the whole answer. The library would take megabytes of the stack to read a long list of ranges, so it
// never sees one.
void Connection::HideRange(char& letter) {
    constexpr std::string_view Name = "\nrange";
    if (_rangeLetters == 0 && letter != '\n')
        return;
    const int plain = std::tolower(static_cast<unsigned char>(letter));
    _rangeLetters = plain == Name[_rangeLetters] ? _rangeLetters + 1 : static_cast<size_t>(plain == '\n');
    if (_rangeLetters < Name.size())
        return;
    letter = '-';
    _rangeLetters = 0;
}

ssize_t Connection::write(const char* bytes, size_t count) {
    return Wait(POLLOUT) ? ::send(_socket, bytes, count, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
}

void Connection::get_remote_ip_and_port(std::string& ip, int&) const {
    ip = Network::OfClient(_socket);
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
