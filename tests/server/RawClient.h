#pragma once

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <gtest/gtest.h>
#include <string>
#include <sys/socket.h>
#include <unistd.h>

namespace warren {

// A client that can send any bytes, even invalid requests.
class RawClient {
public:
    // `own` is the client's IP address.
    explicit RawClient(int port, const char* own = "127.0.0.1") : _socket(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        ::inet_pton(AF_INET, own, &address.sin_addr);
        EXPECT_EQ(::bind(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        address.sin_port = htons(static_cast<uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(::connect(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        const timeval patience{60, 0}; // long, because the machine may be busy
        ::setsockopt(_socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    }
    RawClient(const RawClient&) = delete;
    ~RawClient() { ::close(_socket); }

    void Send(const std::string& bytes) { ::send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }

    // Whether the server has closed the connection without a response.
    bool HasEnded() const {
        char byte = 0;
        const ssize_t count = ::recv(_socket, &byte, 1, MSG_DONTWAIT);
        return count == 0 || (count < 0 && errno == ECONNRESET);
    }

    // Receives at most `most` bytes. Returns an empty text once the server has closed the connection.
    std::string Read(size_t most) {
        std::string part(most, '\0');
        part.resize(static_cast<size_t>(std::max<ssize_t>(::recv(_socket, part.data(), most, 0), 0)));
        return part;
    }

    // Reads until the server closes the connection.
    std::string ReadAll() {
        std::string all;
        char part[4096];
        for (ssize_t count; (count = ::recv(_socket, part, sizeof part, 0)) > 0;)
            all.append(part, static_cast<size_t>(count));
        return all;
    }

private:
    int _socket;
};

} // namespace warren
