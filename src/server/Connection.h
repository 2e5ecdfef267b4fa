#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <httplib.h>
#include <optional>
#include <poll.h>
#include <string>
#include <utility>
#include <vector>

namespace warren {

// One client's socket. Each request has to arrive whole within a time, however lively its bytes drip in, and to keep to
// its size.
class Connection : public httplib::Stream {
public:
    using Clock = std::chrono::steady_clock;

    // `onWait` is told each time we begin to wait for the client. The socket is closed with the connection.
    Connection(int socket, std::function<void(const Connection& client)> onWait);
    ~Connection() override;

    // The client's address, or what all addresses of his line have in common.
    const std::string& Network() const { return _network; }

    // Whether a request has come, or as much of a long one as would wait for us, or he has left. It stays where it is,
    // but tells for whom a proxy asks.
    bool HasAsked();

    // False when the client has left or stays silent. The time for the request begins with its first byte.
    bool WaitForRequest(std::chrono::milliseconds idleTime, std::chrono::milliseconds requestTime);

    // After the head of a request nothing more than its body is read. A long one takes room that others wait for, so it
    // has to keep coming.
    void ExpectBody(size_t size);

    // Whether it counts as held: from when we let him send it until it is answered.
    void CountBody(bool isHeld) { _announced = isHeld ? _expected : 0; }
    bool HasUnreadBody() const { return _expected > 0; }
    bool HasLongBody() const { return _longBody > 0; }

    void Refuse(int status, const std::string& reason);

    // Sees to it that the answer arrives at a client that may still be sending.
    void TakeLeave();

    // Since when the present request lasts, or the silence before it; never, while it isn't the client who keeps us
    // waiting. From any thread, like the next.
    static constexpr Clock::time_point Never = Clock::time_point::max();
    Clock::time_point WaitsSince() const { return _waitsFor != 0 || _isReading ? _begin.load() : Never; }

    bool HasBeenAnswered() const { return _hasBeenAnswered; }

    // Some of a request has come, or of its answer gone.
    bool IsAmidRequest() const { return !_isSilent && !_isLeaving; }

    // He gets nothing more, and only has to read his answer.
    bool IsLeaving() const { return _isLeaving; }

    // Bytes of an answer that he hasn't taken whole: all of it stays in memory until then.
    size_t Unsent() const { return _unsent; }

    // That, or what he has said to send with a request until it is answered.
    size_t Held() const { return _unsent + _announced; }

    // He has closed his side, and waits for no answer.
    bool HasLeft() const;

    // Ends the waiting, however much he still sends.
    void HangUp() const;

    bool is_readable() const override { return _position < _size || IsReady(POLLIN, Clock::now()); }
    bool is_writable() const override { return IsReady(POLLOUT, _deadline); }
    ssize_t read(char* bytes, size_t count) override;
    ssize_t write(const char* bytes, size_t count) override;
    void get_remote_ip_and_port(std::string& ip, int&) const override { ip = _network; }
    void get_local_ip_and_port(std::string& ip, int& port) const override; // only the port
    socket_t socket() const override { return _socket; }

private:
    static constexpr size_t BufferSize = 8192;

    void PeekAtFirstRequest();
    bool IsReady(short event, Clock::time_point until) const;
    bool Fill();
    bool Skip();
    void HideRange(char& letter);
    Clock::time_point PatienceWithBody() const;

    int _socket;
    std::function<void(const Connection& client)> _onWait;
    std::string _network;
    std::optional<size_t> _firstRequest; // how much of it to wait for
    std::atomic<Clock::time_point> _begin = Clock::now();
    mutable std::atomic<short> _waitsFor = 0; // an event of poll()
    std::atomic<bool> _isSilent = false;      // between two requests
    std::atomic<bool> _isReading = false;     // a body, or its rest: on a fast line there is always more of it
    mutable std::atomic<bool> _isSentAway = false;
    std::atomic<bool> _hasBeenAnswered = false;
    std::atomic<bool> _isLeaving = false;
    size_t _skipped = 0; // since then
    std::atomic<size_t> _unsent = 0;
    std::atomic<size_t> _announced = 0;
    bool _isAnswering = false;
    bool _isBody = false;     // what is read
    size_t _rangeLetters = 0; // that have come of the name of that line
    Clock::time_point _deadline = Clock::now();
    size_t _expected = 0;
    size_t _longBody = 0; // its size; 0 for others
    Clock::time_point _bodyBegin;
    std::chrono::milliseconds _requestTime{0};
    std::vector<char> _buffer; // thousands may wait for their first request to be read, and need none until then
    size_t _position = 0;
    size_t _size = 0;
};

} // namespace warren
