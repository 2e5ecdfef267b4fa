#pragma once

#include "server/HttpMessages.h"

#include <chrono>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>

namespace warren {

// Serves HTTP on a fixed number of threads, one request for each connection. Further connections wait in order of
// arrival.
//
// Clients with the same address get a quarter of the threads at most, so that one client can't take all. Connections
// from this machine have no such limit, because a proxy makes them for all its clients.
class HttpServer {
public:
    using RequestHandler = std::function<OutgoingResponse(const IncomingRequest& request)>;

    struct Settings {
        std::string host = "127.0.0.1";
        int port = 0;                // 0 uses any free port
        bool takesOtherPort = false; // uses any free port if `port` is taken
        size_t threads = 32;
        std::chrono::milliseconds head{10'000};    // time in which a client must send all headers
        std::chrono::milliseconds silence{10'000}; // a client is disconnected if no byte has moved for so long
    };

    // Opens the port. Clients can connect from now on, and wait for Serve(). Throws a std::exception if the port is in
    // use.
    explicit HttpServer(const Settings& settings);

    // The handler is called on many threads at once.
    void Serve(const RequestHandler& handler);

    HttpServer(const Settings& settings, const RequestHandler& handler) : HttpServer(settings) { Serve(handler); }

    // Finishes the requests that are being handled.
    ~HttpServer();

    int Port() const { return _port; }

private:
    class Listener;

    std::unique_ptr<Listener> _listener;
    int _port = 0;
};

} // namespace warren
