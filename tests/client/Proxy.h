#pragma once

#include "server/Backend.h"
#include "server/HttpServer.h"

#include <atomic>
#include <optional>
#include <string>

namespace warren {

// Stands between the game and its server, and sometimes answers in its place, as a company's proxy does while the
// server is away, or a hotel that wants to be paid first.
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
    // With 0 it is away, too.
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
