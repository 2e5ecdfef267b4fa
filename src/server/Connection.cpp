#include "server/Connection.h"

#include "core/StringExtensions.h"
#include "server/Network.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cerrno>
#include <charconv>
#include <cstring>
#include <limits>
#include <mutex>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <string_view>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace warren {

namespace {

constexpr size_t LongestHead = 64 << 10;

// What the last line of that name says: a proxy adds its own. All in small letters.
std::string_view ValueOf(std::string_view name, std::string_view head) {
    const size_t line = head.rfind("\n" + std::string(name) + ":");
    if (line == std::string_view::npos)
        return {};
    const size_t begin = head.find_first_not_of(' ', line + name.size() + 2);
    return head.substr(std::min(begin, head.size()), head.find('\r', begin) - begin);
}

} // namespace

Connection::Connection(int socket, std::function<void(const Connection& client)> onWait)
    : _socket(socket), _onWait(std::move(onWait)), _network(Network::OfClient(socket)) {}

Connection::~Connection() {
    ::close(_socket);
}

bool Connection::HasAsked() {
    int sent = 0;
    if (!_firstRequest)
        PeekAtFirstRequest();
    return _firstRequest && (::ioctl(_socket, FIONREAD, &sent) != 0 || static_cast<size_t>(sent) >= *_firstRequest);
}

// Once its head has come, notes how much of it to wait for, and for whom a proxy asks.
void Connection::PeekAtFirstRequest() {
    constexpr size_t Enough = 16 << 10; // the system holds as much for us
    std::array<char, BufferSize> bytes;
    const ssize_t count = ::recv(_socket, bytes.data(), bytes.size(), MSG_PEEK | MSG_DONTWAIT);
    if (count < 0 && errno == EAGAIN)
        return;
    const std::string_view sent(bytes.data(), static_cast<size_t>(std::max<ssize_t>(count, 0)));
    const size_t end = sent.find("\r\n\r\n");
    if (end == std::string_view::npos) {
        if (sent.empty()) // he has left
            _firstRequest = 0;
        else if (sent.size() == bytes.size()) // it may never end, and only a thread can tell
            _firstRequest = std::numeric_limits<size_t>::max();
        return;
    }
    const std::string head = StringExtensions::ToLower(sent.substr(0, end));
    size_t body = 0;
    const std::string_view length = ValueOf("content-length", head);
    std::from_chars(length.data(), length.data() + length.size(), body);
    _firstRequest = end + 4 + std::min(body, Enough);
    const std::string network =
        Network::IsOnThisMachine(_socket) ? Network::BehindProxy(ValueOf("x-forwarded-for", head)) : std::string();
    if (!network.empty())
        _network = network;
}

bool Connection::WaitForRequest(std::chrono::milliseconds idleTime, std::chrono::milliseconds requestTime) {
    _buffer.resize(BufferSize);
    _begin = Clock::now();
    _deadline = Clock::now() + idleTime;
    _isSilent = true;
    if (_position == _size && !Fill())
        return false;
    _isSilent = false;
    _begin = Clock::now();
    _deadline = Clock::now() + requestTime;
    _requestTime = requestTime;
    _expected = LongestHead;
    _isBody = false;
    _longBody = 0;
    _isAnswering = false;
    return true;
}

void Connection::ExpectBody(size_t size) {
    constexpr size_t Long = 128 << 10;
    _expected = size;
    _isBody = true;
    _longBody = size > Long ? size : 0;
    _bodyBegin = Clock::now();
}

// As much of the time has passed as has come of the body, and a little more.
Connection::Clock::time_point Connection::PatienceWithBody() const {
    constexpr std::chrono::seconds Pause{3};
    if (_longBody == 0)
        return _deadline;
    const Clock::duration patience = Pause + _requestTime * (_longBody - _expected) / _longBody;
    return std::min(_deadline, _bodyBegin + patience);
}

void Connection::Refuse(int status, const std::string& reason) {
    write_format("HTTP/1.1 %d %s\r\nConnection: close\r\nContent-Length: 0\r\n\r\n", status, reason.c_str());
    TakeLeave();
}

// To close while bytes are unread would reset the connection, and the answer with it.
void Connection::TakeLeave() {
    ::shutdown(_socket, SHUT_WR);
    _deadline = std::min(_deadline, Clock::now() + std::chrono::seconds(1));
    _isReading = true;
    _isLeaving = true;
    _onWait(*this);
    while (Skip()) {
    }
}

// Whoever is silent may send a request at this very moment, which is answered as any other; but there won't be a next
// one.
void Connection::HangUp() const {
    _isSentAway = !_isSilent;
    ::shutdown(_socket, _waitsFor == POLLOUT ? SHUT_RDWR : SHUT_RD);
}

// To ask for more bytes wouldn't tell: he may have sent his next request, and we may have hung up.
bool Connection::HasLeft() const {
    tcp_info info{};
    socklen_t size = sizeof info;
    return _isSentAway ||
           (::getsockopt(_socket, IPPROTO_TCP, TCP_INFO, &info, &size) == 0 && info.tcpi_state != TCP_ESTABLISHED);
}

ssize_t Connection::read(char* bytes, size_t count) {
    if (_expected == 0 || (_position == _size && !Fill()))
        return -1;
    const size_t part = std::min({count, _size - _position, _expected});
    std::memcpy(bytes, _buffer.data() + _position, part);
    _position += part;
    _expected -= part;
    if (!_isBody)
        std::for_each_n(bytes, part, [this](char& letter) { HideRange(letter); });
    _isReading = _isBody && _expected > 0;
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
    _isReading = false;
    if (!std::exchange(_isAnswering, true)) {
        _begin = Clock::now(); // until then he waited for us
        _announced = 0;
    }
    _hasBeenAnswered = true;
    _unsent = std::max<size_t>(_unsent, count);
    const auto send = [&] { return ::send(_socket, bytes, count, MSG_NOSIGNAL | MSG_DONTWAIT); };
    ssize_t sent = send();
    if (sent < 0 && errno == EAGAIN && IsReady(POLLOUT, _deadline))
        sent = send();
    if (sent == static_cast<ssize_t>(count))
        _unsent = 0;
    return sent;
}

bool Connection::Fill() {
    if (_isSentAway || !IsReady(POLLIN, PatienceWithBody()))
        return false;
    const ssize_t count = ::recv(_socket, _buffer.data(), _buffer.size(), 0);
    _position = 0;
    _size = count > 0 ? static_cast<size_t>(count) : 0;
    return count > 0;
}

// Hundreds who are refused and send on would take the processors from all others. So one at a time has some of his
// bytes thrown away, after a break, by the system and where they are. Most have sent little and go at once: if they had
// to wait for that, they would keep the threads from everybody.
bool Connection::Skip() {
    static std::timed_mutex onlyOne;
    constexpr std::chrono::milliseconds Break{1};
    constexpr std::chrono::milliseconds Slice{50}; // somebody may need the place by then
    constexpr size_t Little = 64 << 10;
    std::array<char, 256 << 10> untouched;
    const auto left = std::chrono::floor<std::chrono::milliseconds>(_deadline - Clock::now());
    pollfd rest{_socket, POLLIN, 0};
    if (_isSentAway || left.count() <= 0 || ::poll(&rest, 1, static_cast<int>(left.count())) <= 0)
        return false;
    std::unique_lock turn(onlyOne, std::defer_lock);
    if (_skipped >= Little) {
        if (!turn.try_lock_for(Slice))
            return true;
        std::this_thread::sleep_for(Break);
    }
    const ssize_t count = ::recv(_socket, untouched.data(), untouched.size(), MSG_TRUNC);
    _skipped += static_cast<size_t>(std::max<ssize_t>(count, 0));
    return count > 0;
}

bool Connection::IsReady(short event, Clock::time_point until) const {
    constexpr int64_t Slice = 500; // milliseconds: somebody may need the place by then
    pollfd waiting{_socket, event, 0};
    if (::poll(&waiting, 1, 0) > 0)
        return true;
    int result = 0;
    int64_t left = 0;
    _waitsFor = event;
    do {
        _onWait(*this);
        left = std::chrono::ceil<std::chrono::milliseconds>(until - Clock::now()).count();
        result = ::poll(&waiting, 1, static_cast<int>(std::clamp<int64_t>(left, 0, Slice)));
    } while ((result < 0 && errno == EINTR) || (result == 0 && left > Slice));
    _waitsFor = 0;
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
