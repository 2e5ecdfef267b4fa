/*
 * Starts an HttpServer with a tiny handler in each of its server tests and checks how it shares
 * its threads, when it cuts clients off and how it stops. The handlers mostly echo a part of the
 * request, so an answer shows which request it belongs to. RawClient sends single pieces of a
 * request, which allows unfinished and slow ones, while TestClient sends whole requests. Tests of
 * one time limit set others that could interfere to an hour. The last test uses the semaphore
 * without a server.
 */
#include "server/HttpServer.h"

#include "client/TestClient.h"
#include "server/FairSemaphore.h"
#include "server/RawClient.h"

#include <future>
#include <gtest/gtest.h>
#include <memory>
#include <optional>
#include <thread>
#include <vector>

namespace warren {
namespace {

using std::chrono::milliseconds;

// Outlasts any test, so a limit with this value can't be what ends a connection.
constexpr std::chrono::hours Long(1);

OutgoingResponse Say(std::string text) {
    OutgoingResponse answer;
    answer.json = std::move(text);
    return answer;
}

OutgoingResponse SayPath(const IncomingRequest& request) {
    return Say(request.path);
}

TEST(HttpServerTest, ServesMoreClientsThanItHasThreads) {
    const HttpServer server({.threads = 2}, SayPath);
    // Declared after the server and so destroyed before it. The destructor of such a future waits
    // for its request, which needs the server.
    std::vector<std::future<std::string>> bodies;
    for (int i = 0; i < 20; ++i)
        bodies.push_back(
            std::async(std::launch::async, [&] { return TestClient(server.Port()).Send("GET", "/next").body; }));
    for (auto& body : bodies)
        EXPECT_EQ(body.get(), "/next");
}

// A proxy opens connections before it has requests for them, all from one address.
TEST(HttpServerTest, ServesAllClientsOfAProxy) {
    const HttpServer server({.threads = 4}, [](const IncomingRequest& request) { return Say(request.network); });
    std::vector<std::unique_ptr<RawClient>> clients;
    for (int i = 0; i < 4; ++i)
        clients.push_back(std::make_unique<RawClient>(server.Port()));
    // Starts with the connection opened last, while the earlier ones are still idle. With four
    // threads for four connections, none may be kept from its turn by the others. The condition
    // tests i before lowering it, so the loop handles 3 to 0 and ends without wrapping into a use.
    for (size_t i = clients.size(); i-- > 0;) {
        const std::string network = "203.0.113." + std::to_string(i);
        clients[i]->Send("GET / HTTP/1.1\r\nX-Forwarded-For: " + network + "\r\n\r\n");
        EXPECT_NE(clients[i]->ReadAll().find(network), std::string::npos);
    }
}

TEST(HttpServerTest, OneAddressCantTakeAllThreads) {
    const HttpServer server({.threads = 8, .head = Long}, SayPath);
    std::vector<std::unique_ptr<RawClient>> crowd;
    for (int i = 0; i < 24; ++i) {
        crowd.push_back(std::make_unique<RawClient>(server.Port(), "127.0.0.2"));
        // The empty line that ends the head is missing, so these 24 requests stay unfinished,
        // three for each of the 8 threads. The limit for heads is an hour and doesn't free any
        // thread.
        crowd.back()->Send("GET /crowd HTTP/1.1\r\n");
    }
    RawClient other(server.Port(), "127.0.0.3");
    other.Send("GET /other HTTP/1.1\r\n\r\n");
    EXPECT_NE(other.ReadAll().find("/other"), std::string::npos);
    // Completes all requests before reading any answer, so no client waits for one that is still
    // unfinished. Those who had to wait must be served in the end.
    for (const auto& client : crowd)
        client->Send("\r\n");
    for (const auto& client : crowd)
        EXPECT_NE(client->ReadAll().find("/crowd"), std::string::npos);
}

TEST(HttpServerTest, CutsOffHeadersThatTakeTooLong) {
    const HttpServer server({.head = milliseconds(300), .silence = Long}, SayPath);
    RawClient client(server.Port());
    // The header never ends, but a byte arrives every 50 milliseconds. So only the limit of 300
    // milliseconds for the whole head can end the connection.
    client.Send("GET /late HTTP/1.1\r\nX: ");
    while (!client.HasEnded()) { // if the server never disconnects, the test's time limit ends this loop
        std::this_thread::sleep_for(milliseconds(50));
        client.Send("x");
    }
}

TEST(HttpServerTest, CutsOffEndlessHeaders) {
    const HttpServer server({.head = Long, .silence = Long}, SayPath);
    RawClient client(server.Port());
    client.Send("GET /endless HTTP/1.1\r\n");
    // Time can't end this connection, so the size of the head must. Each round adds 4005 bytes.
    while (!client.HasEnded())
        client.Send("X: " + std::string(4000, 'x') + "\r\n");
}

// The transfer takes much longer than the allowed silence.
TEST(HttpServerTest, ServesSlowClientsAsLongAsBytesFlow) {
    constexpr size_t Size = 12 << 20;
    constexpr milliseconds Pause(200);
    // The silence may last 2 seconds. Sending the 17 letters of the body takes 3.4 seconds and the
    // slow reading below another 3, so a limit on the whole transfer instead of the silence would
    // fail here.
    const HttpServer server({.silence = 10 * Pause}, [](const IncomingRequest& request) {
        return Say(request.readBody() + std::string(Size, ' ') + "end");
    });
    RawClient client(server.Port());
    const std::string body = "It takes a while.";
    client.Send("POST / HTTP/1.1\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n");
    for (const char letter : body) {
        std::this_thread::sleep_for(Pause);
        client.Send({letter});
    }
    std::string response;
    for (int i = 0; i < 15; ++i) {
        std::this_thread::sleep_for(Pause);
        // Takes at most 16 KiB of the 12 MiB each time, so the server can't get rid of the
        // response quickly.
        response += client.Read(16 << 10);
    }
    response += client.ReadAll();
    EXPECT_NE(response.find(body), response.npos);
    EXPECT_TRUE(response.ends_with("end"));
}

TEST(HttpServerTest, StopsAtOnceWhateverItsClientsDo) {
    auto server = std::make_unique<HttpServer>(
        HttpServer::Settings{.head = Long, .silence = Long},
        [](const IncomingRequest& request) { return Say(request.readBody() + std::string(12 << 20, ' ')); });
    // Three ways to keep a server busy: no request at all, a body with one of its ten bytes, and a
    // response that isn't read. With limits of an hour, stopping must interrupt all of them
    // itself.
    RawClient silent(server->Port());
    RawClient sending(server->Port());
    sending.Send("POST / HTTP/1.1\r\nContent-Length: 10\r\n\r\n1");
    RawClient reading(server->Port());
    reading.Send("GET / HTTP/1.1\r\n\r\n");
    EXPECT_EQ(reading.Read(8), "HTTP/1.1"); // reads no more, so the rest of the response fills the buffers
    server.reset();
}

// Connections of the previous server may still be closing.
TEST(HttpServerTest, CanReuseItsPortAtOnce) {
    HttpServer::Settings settings;
    std::vector<std::unique_ptr<TestClient>> clients;
    {
        const HttpServer server(settings, SayPath);
        // The second server gets the port that the first one was given. The clients live outside
        // of this block, so their connections are still open on their side when the first server
        // stops.
        settings.port = server.Port();
        for (int i = 0; i < 20; ++i) {
            clients.push_back(std::make_unique<TestClient>(server.Port()));
            EXPECT_EQ(clients.back()->Send("GET", "/first").body, "/first");
        }
    }
    const HttpServer server(settings, SayPath);
    EXPECT_EQ(TestClient(server.Port()).Send("GET", "/again").body, "/again");
}

TEST(HttpServerTest, IgnoresRanges) {
    const HttpServer server({}, SayPath);
    // Overlapping ranges and a number of 8000 digits must both be answered with the whole body.
    for (const std::string& ranges : {std::string("bytes=0-,0-,0-"), "bytes=" + std::string(8000, '1') + "-"})
        EXPECT_EQ(TestClient(server.Port()).Send("GET", "/whole", "", {{"Range", ranges}}).body, "/whole");
}

TEST(FairSemaphoreTest, RefusesWaitingThreadsWhenTheServerStops) {
    FairSemaphore semaphore(1);
    const std::lock_guard turn(semaphore);
    // The permit is taken, so this thread either waits or arrives after Stop. It must be refused
    // in both cases, and the future carries the exception over to the test.
    std::future<void> next = std::async(std::launch::async, [&semaphore] { const std::lock_guard late(semaphore); });
    EXPECT_FALSE(semaphore.try_lock());
    semaphore.Stop();
    EXPECT_THROW(next.get(), Refusal);
}

} // namespace
} // namespace warren
