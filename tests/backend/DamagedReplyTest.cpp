/*
 * Sends broken responses to the HTTP client and checks that each request ends in either a success
 * or a failure. DamagedServer accepts connections on its own thread, and for each request
 * NextReply() composes a response that Damage() spoils. The test points the client to this server
 * and waits for each result before it sends the next request.
 */
#include "ScriptedBackend.h"

#include "backend/Gzip.h"
#include "engine/Console.h"
#include "level/BuilderItem.h"

#include <arpa/inet.h>
#include <atomic>
#include <cstdlib>
#include <netinet/in.h>
#include <random>
#include <sys/socket.h>
#include <unistd.h>

namespace warren {
namespace {

// Changes some bytes, truncates the text, or duplicates a part of it.
std::string Damage(std::string text, std::mt19937& random) {
    // Makes one to four changes. It stops when the text is empty, since the remainder of a
    // division by size 0 is undefined.
    for (unsigned i = random() % 4 + 1; i > 0 && !text.empty(); --i) {
        const size_t place = random() % text.size();
        // One case in eight truncates, one duplicates up to 49 bytes, and six overwrite a byte,
        // possibly with the same value.
        switch (random() % 8) {
        case 0:
            text.resize(place);
            break;
        case 1:
            text.insert(place, text.substr(random() % text.size(), random() % 50));
            break;
        default:
            text[place] = static_cast<char>(random());
            break;
        }
    }
    return text;
}

// Sends a damaged response to each request, then closes the connection.
class DamagedServer {
public:
    // The port is left at 0, so the system picks a free one, and getsockname() tells which. The
    // thread starts last, when the socket is already listening.
    DamagedServer() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        if (::bind(_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(_listener, 100) != 0)
            throw std::runtime_error("no port is free");
        ::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        _thread = std::thread([this] { Serve(); });
    }
    ~DamagedServer() {
        ::shutdown(_listener, SHUT_RDWR); // ends the wait in accept()
        // The thread must be finished before the socket is closed, because Serve() still uses it
        // until accept() fails.
        _thread.join();
        ::close(_listener);
    }

    std::string url;

private:
    void Serve() {
        // The fixed seed draws the same numbers in each run.
        std::mt19937 random(7);
        // The closing stands in the loop header, so `continue` closes the connection, too.
        for (int peer; (peer = ::accept(_listener, nullptr, nullptr)) >= 0; ::close(peer)) {
            char request[4096];
            if (::recv(peer, request, sizeof request, 0) <= 0)
                continue;
            // The request isn't looked at. MSG_NOSIGNAL keeps a client that has already hung up
            // from ending the tests with a signal.
            const std::string reply = NextReply(random);
            (void)::send(peer, reply.data(), reply.size(), MSG_NOSIGNAL);
            ::shutdown(peer, SHUT_WR);
        }
    }

    static std::string NextReply(std::mt19937& random) {
        const bool isError = random() % 4 == 0;
        std::string body = isError
                               ? R"({"error":{"message":"no","code":-5},"info":{"a":[1,{"b":2}]}})"
                               : R"([{"id":"1","name":"wall","type":3,"unlockPrice":{"amount":4,"currencyType":3}}])";
        const bool isBodyDamaged = random() % 2 == 0; // damages either only the body or the whole response
        if (isBodyDamaged)
            body = Damage(body, random);
        // Packs the body after it was damaged, so it unpacks properly and the damage reaches the
        // JSON parser. The length below is counted last and fits as well.
        const bool isPacked = random() % 2 == 0;
        if (isPacked)
            body = Gzip::Compress(body);
        std::string reply = isError ? "HTTP/1.1 400 Bad Request\r\n" : "HTTP/1.1 200 OK\r\nETag: \"1\"\r\n";
        reply += isPacked ? "Content-Encoding: gzip\r\n" : "";
        reply += "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
        // Damage to the whole response can also hit the status, the headers or the packed bytes.
        return isBodyDamaged ? reply : Damage(reply, random);
    }

    int _listener = ::socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};

struct DamagedReplyTest : ScriptedBackendTest {};

// WARREN_DAMAGED_REPLIES sets the number of responses.
TEST_F(DamagedReplyTest, EachRequestHasExactlyOneResult) {
    const char* setting = std::getenv("WARREN_DAMAGED_REPLIES");
    const DamagedServer damaged;
    ServerContext::Instance().url = damaged.url;
    int successes = 0;
    int failures = 0;
    const int count = setting ? std::atoi(setting) : 300;
    for (int i = 0; i < count; ++i) {
        const auto result =
            Await(client.SendRequestAsync<std::vector<BuilderItem>>(client.GETRequest("/items", 5), nullptr));
        // True only if exactly one of the two is set.
        ASSERT_NE(result.success.has_value(), result.failure.has_value());
        ++(result.success ? successes : failures);
    }
    // Both kinds must occur, or the test would show little. With 300 responses this asks for more
    // than 7 successes and more than 60 failures; about 75 are errors even before the damage.
    EXPECT_GT(successes, count / 40);
    EXPECT_GT(failures, count / 5);
}

} // namespace
} // namespace warren
