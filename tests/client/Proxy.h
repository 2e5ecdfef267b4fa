#pragma once

#include "server/Backend.h"
#include "server/HttpServer.h"

#include <atomic>
#include <optional>
#include <string>

namespace warren {

// A proxy between the game and its server. It can send its own responses, like a company's proxy whose server is down,
// or a public network that requires a login.
class Proxy {
public:
    static OutgoingResponse Page(int status) {
        OutgoingResponse page;
        page.status = status;
        page.type = "text/html";
        page.json = "<html>Welcome</html>";
        return page;
    }

    explicit Proxy(const Backend::Settings& settings) : _server(settings) { PassOn(); }

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_place.port); }

    void PassOn() {
        _status = 0;
        if (!_http)
            _http.emplace(_place, [this](const IncomingRequest& request) {
                return _status == 0 ? _server.Answer(request) : Page(_status);
            });
        _place.port = _http->Port();
    }
    // Sends a web page with this status to each request. If the status is 0, refuses connections.
    void AnswerItself(int status) {
        _status = status;
        if (status == 0)
            _http.reset();
    }

private:
    Backend _server;
    std::atomic<int> _status = 0;
    HttpServer::Settings _place;
    std::optional<HttpServer> _http;
};

} // namespace warren
