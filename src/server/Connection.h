#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cstddef>
#include <httplib.h>
#include <poll.h>
#include <string>

namespace warren {

// A client's socket, for one request. The library's own would read a head without end into memory.
class Connection : public httplib::Stream {
public:
    // Whoever does nothing for as long as `silence`, or takes longer than `head` to say what he wants, is cut off; once
    // `ending` can be read, nothing more is, and whoever keeps us waiting is cut off at once. The socket is closed with
    // the connection.
    Connection(int socket, int ending, std::chrono::milliseconds silence, std::chrono::milliseconds head);
    ~Connection() override;

    // The head has come. What isn't read of the body is thrown away at the end, or he might lose his answer.
    void ExpectBody(size_t size) {
        _expected = std::min(size, LongestBody);
        _isHead = false;
    }

    bool is_readable() const override { return _position < _size || Wait(POLLIN); }
    bool is_writable() const override { return Wait(POLLOUT); }
    ssize_t read(char* bytes, size_t count) override;
    ssize_t write(const char* bytes, size_t count) override;
    void get_remote_ip_and_port(std::string& ip, int& port) const override;
    void get_local_ip_and_port(std::string& ip, int& port) const override; // only the port
    socket_t socket() const override { return _socket; }

private:
    static constexpr size_t LongestHead = 16 << 10;
    static constexpr size_t LongestBody = 16 << 20;

    bool Wait(short event) const;
    void HideRange(char& letter);

    const int _socket;
    const int _ending;
    std::chrono::milliseconds _silence;
    const std::chrono::steady_clock::time_point _endOfHead;
    size_t _expected = LongestHead; // may still come
    bool _isHead = true;
    size_t _rangeLetters = 0;       // that have come of the name of that line
    std::array<char, 4096> _buffer; // the library reads a head letter by letter
    size_t _position = 0;
    size_t _size = 0;
};

} // namespace warren
