#pragma once

#include "server/Exchange.h"

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <utility>

namespace warren {

// Carries requests over HTTP. Who sends too much, too slowly or no HTTP at all is refused before anything is read into
// memory, and has a thread of his own, so that nobody waits for him. When all are taken, the network that has most
// makes room for the next client.
class HttpServer {
public:
    using Answerer = std::function<OutgoingAnswer(const IncomingRequest& request)>;

    struct Settings {
        std::string host = "127.0.0.1";
        int port = 0;                               // 0 takes a free one
        bool takesOtherPort = false;                // where that one is taken
        size_t connections = 32;                    // at once
        size_t longestLine = 512;                   // of those who wait for one of them: each is an open file
        std::chrono::milliseconds idleTime{15'000}; // between two requests
        std::chrono::milliseconds requestTime{20'000};
    };

    // Refuses a request of this network that waits for its answer, if there is one: its thread is needed.
    using Refuser = std::function<void(const std::string& network)>;

    // Opens the port, and throws a std::exception when it is taken.
    explicit HttpServer(const Settings& settings);

    // Whoever has come before waits for it. `answer` is called from many threads.
    void Serve(Answerer answer, Refuser refuseOneOf = [](const std::string&) {});

    // Both at once.
    HttpServer(const Settings& settings, const Answerer& answer) : HttpServer(settings) { Serve(answer); }

    // Ends every connection; a request that is being answered is finished before, and sent to whoever takes it.
    ~HttpServer();

    int Port() const { return _port; }

private:
    class Listener;

    std::unique_ptr<Listener> _listener;
    int _port = 0;
};

} // namespace warren
