#pragma once

#include "server/Exchange.h"

#include <chrono>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>

namespace warren {

// Carries requests over HTTP, one a connection, and each on a thread of its own while it lasts. Whoever comes when all
// are busy waits in line, as do those of one address who have a quarter of them. Nobody can send more than a request
// may have; but slow clients keep their threads, so a server that is open to the world stands behind a proxy that waits
// for them.
class HttpServer {
public:
    using Answerer = std::function<OutgoingAnswer(const IncomingRequest& request)>;

    struct Settings {
        std::string host = "127.0.0.1";
        int port = 0;                              // 0 takes a free one
        bool takesOtherPort = false;               // where that one is taken
        size_t connections = 32;                   // at once
        std::chrono::milliseconds silence{10'000}; // for so long a client may neither send nor take anything
        std::chrono::milliseconds head{5'000};     // what he asks for has come by then, or he is cut off
    };

    // Opens the port, and throws a std::exception when it is taken.
    explicit HttpServer(const Settings& settings);

    // Whoever has come before waits for it. `answer` is called from many threads.
    void Serve(const Answerer& answer);

    // Both at once.
    HttpServer(const Settings& settings, const Answerer& answer) : HttpServer(settings) { Serve(answer); }

    // Whoever has asked is answered before, if he takes it at once.
    ~HttpServer();

    int Port() const { return _port; }

private:
    class Listener;

    std::unique_ptr<Listener> _listener;
    int _port = 0;
};

} // namespace warren
