#include "server/HttpServer.h"

#include "server/Connection.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <mutex>
#include <set>
#include <stdexcept>
#include <string_view>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace warren {

namespace {

constexpr size_t MostBytes = 16 << 20;

// Thrown between the head of a request and its body.
struct BadHead {
    int status;
    std::string reason;
};

IncomingRequest ToIncoming(const httplib::Request& request) {
    IncomingRequest incoming{.verb = request.method,
                             .port = request.local_port,
                             .path = request.target.substr(0, request.target.find('?')),
                             .query = {},
                             .body = request.body,
                             .cookie = request.get_header_value("Cookie"),
                             .deviceToken = request.get_header_value("Device-Token"),
                             .signature = request.get_header_value("Signature"),
                             .language = request.get_header_value("Accept-Language"),
                             .knownETag = request.get_header_value("If-None-Match"),
                             .appVersion = request.get_header_value("App-Version")};
    incoming.query.insert(request.params.begin(), request.params.end());
    return incoming;
}

void Write(httplib::Response& response, const OutgoingAnswer& answer) {
    response.status = answer.status;
    if (!answer.json.empty())
        response.set_content(answer.json, answer.type);
    if (!answer.file.empty())
        response.set_content(answer.file, "application/octet-stream");
    if (!answer.eTag.empty())
        response.set_header("ETag", answer.eTag);
    if (!answer.cookie.empty())
        response.set_header("Set-Cookie", answer.cookie);
}

// The library trusts the head: it would read without end, unfold without end, or take a body for the next request.
void PrepareHead(httplib::Request& request) {
    if (request.has_header("Transfer-Encoding"))
        throw BadHead{411, "Length Required"};

    size_t length = 0;
    const std::string text = request.get_header_value("Content-Length");
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), length);
    if (error == std::errc::result_out_of_range || length > MostBytes)
        throw BadHead{413, "Payload Too Large"};
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    if (request.get_header_value_count("Content-Length") > 1 || (!text.empty() && !isNumber))
        throw BadHead{400, "Bad Request"};
    if (length > 0 && request.method != "POST" && request.method != "PUT" && request.method != "DELETE")
        throw BadHead{400, "Bad Request"};

    if (text.empty())
        request.headers.emplace("Content-Length", "0");
    request.headers.erase("Content-Encoding"); // unfolded later, within limits
    request.headers.erase("Content-Type");     // always JSON
    request.ranges.clear();                    // a short list of them could ask for the same answer thousands of times
    request.path = "/";                        // the one route of the library
}

} // namespace

class HttpServer::Listener : public httplib::Server {
public:
    Listener(const Settings& settings, Answerer answer) : _settings(settings) {
        new_task_queue = [count = settings.connections] { return new httplib::ThreadPool(count); };
        set_tcp_nodelay(true); // or each answer takes 40 ms
        set_keep_alive_max_count(std::numeric_limits<int>::max());
        set_keep_alive_timeout(std::chrono::ceil<std::chrono::seconds>(settings.idleTime).count());
        const auto handle = [answer = std::move(answer)](const httplib::Request& request, httplib::Response& response) {
            Write(response, answer(ToIncoming(request)));
        };
        Get("/", handle).Post("/", handle).Put("/", handle).Delete("/", handle);
    }

    int Bind() {
        const int port = _settings.port == 0 ? bind_to_any_port(_settings.host) : _settings.port;
        const bool isBound = _settings.port == 0 ? port > 0 : bind_to_port(_settings.host, port);
        if (!isBound)
            throw std::runtime_error("port " + std::to_string(_settings.port) + " of " + _settings.host +
                                     " can't be opened");
        ::listen(svr_sock_, SOMAXCONN); // the library lets five wait, and every other client a second or more
        return port;
    }

    void Start() {
        _thread = std::thread([this] { listen_after_bind(); });
        while (!is_running())
            std::this_thread::yield();
    }

    void Stop() {
        {
            const std::lock_guard lock(_mutex);
            _isStopping = true;
            for (const int socket : _sockets)
                ::shutdown(socket, SHUT_RD); // wakes who waits for a request; an answer still goes out
        }
        stop();
        _thread.join();
    }

private:
    bool process_and_close_socket(socket_t socket) override {
        if (Remember(socket))
            Serve(socket);
        Forget(socket);
        ::close(socket);
        return true;
    }

    void Serve(int socket) {
        Connection connection(socket);
        bool isLast = false;
        while (!isLast && connection.WaitForRequest(_settings.idleTime, _settings.requestTime)) {
            try {
                if (!process_request(connection, false, isLast, PrepareHead))
                    return;
            } catch (const BadHead& head) {
                connection.Refuse(head.status, head.reason);
                return;
            }
        }
    }

    bool Remember(int socket) {
        const std::lock_guard lock(_mutex);
        _sockets.insert(socket);
        return !_isStopping;
    }

    void Forget(int socket) {
        const std::lock_guard lock(_mutex);
        _sockets.erase(socket);
    }

    const Settings _settings;
    std::thread _thread;
    std::mutex _mutex;
    std::set<int> _sockets;
    bool _isStopping = false;
};

HttpServer::HttpServer(const Settings& settings, Answerer answer)
    : _listener(std::make_unique<Listener>(settings, std::move(answer))), _port(_listener->Bind()) {
    _listener->Start();
}

HttpServer::~HttpServer() {
    _listener->Stop();
}

} // namespace warren
