#include "server/HttpServer.h"

#include "server/Connection.h"
#include "server/Network.h"

#include <algorithm>
#include <deque>
#include <map>
#include <mutex>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace warren {

namespace {

// Finds the network of a client behind a proxy. Only trusts a proxy on this machine, because other clients could send
// any header.
void FindNetwork(httplib::Request& request, int socket) {
    constexpr auto Header = "X-Forwarded-For";
    const size_t count = request.get_header_value_count(Header);
    if (count == 0 || !Network::IsOnThisMachine(socket))
        return;
    const std::string network = Network::BehindProxy(request.get_header_value(Header, count - 1));
    if (!network.empty())
        request.remote_addr = network;
}

// Changes headers on which the library would act by itself.
void PrepareHead(httplib::Request& request) {
    const bool takesGzip = request.get_header_value("Accept-Encoding").find("gzip") != std::string::npos;
    request.headers.erase("Accept-Encoding");
    if (takesGzip)
        request.headers.emplace("Accept-Encoding", "gzip"); // the library prefers Brotli, which takes seconds
    request.headers.erase("Content-Encoding");              // otherwise the library would decompress a body of any size
    request.headers.erase("Content-Type");                  // otherwise the library would parse forms
    request.path = "/";                                     // the only path for which the library has a handler
}

IncomingRequest ToIncoming(const httplib::Request& request) {
    IncomingRequest incoming{.verb = request.method,
                             .port = request.local_port,
                             .path = request.target.substr(0, request.target.find('?')),
                             .query = {},
                             .network = request.remote_addr,
                             .bodySize = request.get_header_value<uint64_t>("Content-Length"),
                             .readBody = [] { return std::string(); },
                             .id = request.get_header_value("Request-Id"),
                             .cookie = request.get_header_value("Cookie"),
                             .deviceToken = request.get_header_value("Device-Token"),
                             .signature = request.get_header_value("Signature"),
                             .language = request.get_header_value("Accept-Language").substr(0, 2),
                             .knownETag = request.get_header_value("If-None-Match"),
                             .replacedETags = request.get_header_value("If-Match"),
                             .host = request.get_header_value("Host"),
                             .appVersion = request.get_header_value("App-Version")};
    incoming.query.insert(request.params.begin(), request.params.end());
    return incoming;
}

std::string ReadBody(const httplib::ContentReader& reader) {
    std::string body;
    reader([&body](const char* bytes, size_t count) {
        body.append(bytes, count);
        return true;
    });
    return body;
}

void Write(httplib::Response& response, OutgoingResponse outgoing) {
    response.status = outgoing.status;
    if (!outgoing.json.empty()) {
        response.set_header("Content-Type", outgoing.type);
        response.body = std::move(outgoing.json);
        if (outgoing.type == Html) // browsers mustn't store pages, which may show a new password
            response.set_header("Cache-Control", "no-store");
    }
    static constexpr size_t Piece = 64 << 10;
    if (outgoing.file.size > 0) // skips empty files, for which the library would ask forever
        response.set_content_provider(outgoing.file.size, "application/octet-stream",
                                      [file = outgoing.file](size_t from, size_t count, httplib::DataSink& client) {
                                          const std::string piece = file.read(from, std::min(count, Piece));
                                          return !piece.empty() && client.write(piece.data(), piece.size());
                                      });
    if (!outgoing.eTag.empty())
        response.set_header("ETag", outgoing.eTag);
    if (!outgoing.cookie.empty())
        response.set_header("Set-Cookie", outgoing.cookie);
}

} // namespace

class HttpServer::Listener : public httplib::Server {
public:
    explicit Listener(const Settings& settings) : _settings(settings) {
        new_task_queue = [this] { return new httplib::ThreadPool(_settings.threads); };
        set_tcp_nodelay(true); // otherwise each response takes 40 ms
        // Replaces the library's default options, which would let another server share the port.
        set_socket_options([](socket_t socket) {
            constexpr int Yes = 1;
            ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &Yes, sizeof Yes);
        });
    }

    ~Listener() override {
        ::eventfd_write(_stopping, 1);
        if (_accepting.joinable()) {
            stop();
            _accepting.join();
        } else {
            ::close(svr_sock_);
        }
        ::close(_stopping);
    }

    int Bind() {
        constexpr int MostWaiting = 4096; // connections that can wait at the port; the library's default is five
        _port = _settings.port;
        if (_port == 0 || !bind_to_port(_settings.host, _port))
            _port = _port == 0 || _settings.takesOtherPort ? bind_to_any_port(_settings.host) : -1;
        if (_port < 0)
            throw std::runtime_error("port " + std::to_string(_settings.port) + " of " + _settings.host +
                                     " can't be opened");
        ::listen(svr_sock_, MostWaiting);
        return _port;
    }

    void Start(const RequestHandler& handler) {
        Get("/", [handler](const httplib::Request& request, httplib::Response& response) {
            Write(response, handler(ToIncoming(request)));
        });
        const auto respond = [handler](const httplib::Request& request, httplib::Response& response,
                                       const httplib::ContentReader& reader) {
            IncomingRequest incoming = ToIncoming(request);
            incoming.readBody = [&reader] { return ReadBody(reader); };
            Write(response, handler(incoming));
        };
        Post("/", respond).Put("/", respond).Delete("/", respond);
        _accepting = std::thread([this] { listen_after_bind(); });
        while (!is_running()) // waits for the start, because stop() has no effect before
            std::this_thread::yield();
    }

private:
    // The connections of one network.
    struct Visitor {
        size_t threads = 0;
        std::deque<socket_t> waiting;
    };

    // Runs on a thread of the pool.
    bool process_and_close_socket(socket_t socket) override {
        if (Network::IsOnThisMachine(socket)) {
            Serve(socket);
            return true;
        }
        const std::string network = Network::OfClient(socket);
        std::unique_lock lock(_visitorsMutex);
        Visitor& visitor = _visitors[network];
        visitor.waiting.push_back(socket);
        if (visitor.threads >= std::max<size_t>(1, _settings.threads / 4))
            return true; // a thread that already serves this network will take the socket
        ++visitor.threads;
        while (!visitor.waiting.empty()) {
            const socket_t next = visitor.waiting.front();
            visitor.waiting.pop_front();
            lock.unlock();
            Serve(next);
            lock.lock();
        }
        if (--visitor.threads == 0)
            _visitors.erase(network);
        return true;
    }

    void Serve(socket_t socket) {
        Connection client(socket, _stopping, _settings.silence);
        if (!client.ReceiveHead(_settings.head))
            return;
        bool isLast = true;
        process_request(client, true, isLast, [&](httplib::Request& request) {
            FindNetwork(request, socket);
            PrepareHead(request);
            request.local_port = _port;
            client.ExpectBody(request.get_header_value<uint64_t>("Content-Length"));
        });
    }

    const Settings _settings;
    int _port = 0;
    const int _stopping = ::eventfd(0, EFD_CLOEXEC); // readable once the server stops
    std::mutex _visitorsMutex;
    std::map<std::string, Visitor> _visitors; // by the client's network
    std::thread _accepting;
};

HttpServer::HttpServer(const Settings& settings)
    : _listener(std::make_unique<Listener>(settings)), _port(_listener->Bind()) {}

void HttpServer::Serve(const RequestHandler& handler) {
    _listener->Start(handler);
}

HttpServer::~HttpServer() = default;

} // namespace warren
