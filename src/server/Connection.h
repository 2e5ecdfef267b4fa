#pragma once

#include <array>
#include <chrono>
#include <httplib.h>
#include <string>

namespace warren {

// One client's socket. Each request has to arrive whole within a time, however lively its bytes drip in.
class Connection : public httplib::Stream {
public:
    using Clock = std::chrono::steady_clock;

    explicit Connection(int socket) : _socket(socket) {}

    // False when the client has left or stays silent. The time for the request begins with its first byte.
    bool WaitForRequest(std::chrono::milliseconds idleTime, std::chrono::milliseconds requestTime);

    // Answers a client that may still be sending, and sees to it that the answer arrives.
    void Refuse(int status, const std::string& reason);

    bool is_readable() const override { return _position < _size || Wait(Readable, Clock::now()); }
    bool is_writable() const override { return Wait(Writable, _deadline); }
    ssize_t read(char* bytes, size_t count) override;
    ssize_t write(const char* bytes, size_t count) override;
    void get_remote_ip_and_port(std::string&, int&) const override {}      // nobody asks
    void get_local_ip_and_port(std::string& ip, int& port) const override; // only the port
    socket_t socket() const override { return _socket; }

private:
    enum Readiness { Readable, Writable };
    bool Wait(Readiness readiness, Clock::time_point until) const;
    bool Fill();

    int _socket;
    Clock::time_point _deadline = Clock::now();
    std::array<char, 8192> _buffer;
    size_t _position = 0;
    size_t _size = 0;
};

} // namespace warren
