#pragma once

#include <chrono>
#include <cstddef>
#include <httplib.h>
#include <string>

namespace warren {

// A client's socket during one request, with the interface through which cpp-httplib reads and writes. The library's
// own stream limits neither the size of the headers nor the time that they take.
class Connection final : public httplib::Stream {
public:
    // Takes ownership of the socket. Disconnects the client if no byte moves for `silence`. Stops receiving once the
    // descriptor `stopping` is readable.
    Connection(int socket, int stopping, std::chrono::milliseconds silence);
    ~Connection() override;

    // Receives all headers, which the library then reads from memory. False if they are too long or take longer than
    // `time`.
    bool ReceiveHead(std::chrono::milliseconds time);

    // Sets the size of the body, as given in the headers.
    void ExpectBody(size_t size);

    bool is_readable() const override;
    bool is_writable() const override;
    ssize_t read(char* bytes, size_t count) override;
    ssize_t write(const char* bytes, size_t count) override;
    void get_remote_ip_and_port(std::string& ip, int& port) const override; // leaves the port unchanged
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return _socket; }

private:
    bool Wait(short event, std::chrono::milliseconds time) const;
    void HideRanges();

    const int _socket;
    const int _stopping;
    const std::chrono::milliseconds _silence;
    std::string _received; // the headers, and the part of the body that arrived with them
    size_t _headSize = 0;
    size_t _position = 0;   // offset in `_received` of the byte that the library reads next
    size_t _unreceived = 0; // bytes of the body that haven't arrived yet
};

} // namespace warren
