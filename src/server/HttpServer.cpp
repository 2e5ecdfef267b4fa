#include "server/HttpServer.h"

#include "server/Connection.h"
#include "server/Network.h"

#include <algorithm>
#include <deque>
#include <map>
#include <mutex>
#include <netinet/tcp.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace warren {

namespace {

// Everybody would be in one network behind a proxy that serves for us. Only one on this machine is believed: others
// could say anything.
void FindNetwork(httplib::Request& request, int socket) {
    constexpr auto Header = "X-Forwarded-For";
    const size_t count = request.get_header_value_count(Header);
    if (count == 0 || !Network::IsOnThisMachine(socket))
        return;
    const std::string network = Network::BehindProxy(request.get_header_value(Header, count - 1));
    if (!network.empty())
        request.remote_addr = network;
}

// What the library would do of its own accord with what it finds in a head.
void PrepareHead(httplib::Request& request) {
    const bool takesGzip = request.get_header_value("Accept-Encoding").find("gzip") != std::string::npos;
    request.headers.erase("Accept-Encoding");
    if (takesGzip)
        request.headers.emplace("Accept-Encoding", "gzip"); // it would rather take seconds for another one
    request.headers.erase("Content-Encoding");              // unfolded later, within limits
    request.headers.erase("Content-Type");                  // always JSON
    request.path = "/";                                     // its one route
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

void Write(httplib::Response& response, OutgoingAnswer answer) {
    response.status = answer.status;
    if (!answer.json.empty()) {
        response.set_header("Content-Type", answer.type);
        response.body = std::move(answer.json);
        if (answer.type == Html) // one shows a new password, and others may use his computer
            response.set_header("Cache-Control", "no-store");
    }
    static constexpr size_t Piece = 64 << 10;
    if (answer.file.size > 0) // the library would ask for more of nothing without end
        response.set_content_provider(answer.file.size, "application/octet-stream",
                                      [file = answer.file](size_t from, size_t count, httplib::DataSink& client) {
                                          const std::string piece = file.read(from, std::min(count, Piece));
                                          return !piece.empty() && client.write(piece.data(), piece.size());
                                      });
    if (!answer.eTag.empty())
        response.set_header("ETag", answer.eTag);
    if (!answer.cookie.empty())
        response.set_header("Set-Cookie", answer.cookie);
}

} // namespace

class HttpServer::Listener : public httplib::Server {
public:
    explicit Listener(const Settings& settings) : _settings(settings) {
        new_task_queue = [this] { return _threads = new httplib::ThreadPool(_settings.connections); };
        set_tcp_nodelay(true);                   // or each answer takes 40 ms
        set_socket_options([](socket_t socket) { // the library would share the port with another server
            constexpr int Yes = 1;
            constexpr int SecondsToAsk = 5; // browsers connect before they have anything to ask
            ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &Yes, sizeof Yes);
            ::setsockopt(socket, IPPROTO_TCP, TCP_DEFER_ACCEPT, &SecondsToAsk, sizeof SecondsToAsk);
        });
    }

    ~Listener() override {
        ::eventfd_write(_ending, 1);
        if (_accepting.joinable()) {
            stop();
            _accepting.join();
        } else {
            ::close(svr_sock_);
        }
        ::close(_ending);
    }

    int Bind() {
        constexpr int LongestLine = 4096; // the library lets five wait
        int port = _settings.port;
        if (port == 0 || !bind_to_port(_settings.host, port))
            port = port == 0 || _settings.takesOtherPort ? bind_to_any_port(_settings.host) : -1;
        if (port < 0)
            throw std::runtime_error("port " + std::to_string(_settings.port) + " of " + _settings.host +
                                     " can't be opened");
        ::listen(svr_sock_, LongestLine);
        return port;
    }

    void Start(const Answerer& answer) {
        Get("/", [answer](const httplib::Request& request, httplib::Response& response) {
            Write(response, answer(ToIncoming(request)));
        });
        const auto handle = [answer](const httplib::Request& request, httplib::Response& response,
                                     const httplib::ContentReader& reader) {
            IncomingRequest incoming = ToIncoming(request);
            incoming.readBody = [&reader] { return ReadBody(reader); };
            Write(response, answer(incoming));
        };
        Post("/", handle).Put("/", handle).Delete("/", handle);
        _accepting = std::thread([this] { listen_after_bind(); });
        while (!is_running()) // the library can't be stopped before
            std::this_thread::yield();
    }

private:
    // Those of one address, with the sockets of those who wait.
    struct Visitors {
        size_t served = 0;
        std::deque<socket_t> waiting;
    };

    bool process_and_close_socket(socket_t socket) override {
        if (Network::IsSameAtBothEnds(socket)) { // a proxy comes for everybody
            Serve(socket);
            return true;
        }
        const std::string network = Network::OfClient(socket);
        {
            const std::lock_guard lock(_visitorsMutex);
            Visitors& visitors = _visitors[network];
            if (visitors.served >= std::max<size_t>(1, _settings.connections / 4)) {
                visitors.waiting.push_back(socket);
                return true;
            }
            ++visitors.served;
        }
        ServeVisitor(socket, network);
        return true;
    }

    // The next one of his address gets his place, but behind those of others who have come before.
    void ServeVisitor(socket_t socket, const std::string& network) {
        Serve(socket);
        const std::lock_guard lock(_visitorsMutex);
        const auto visitors = _visitors.find(network);
        std::deque<socket_t>& waiting = visitors->second.waiting;
        if (!waiting.empty()) {
            _threads->enqueue([this, next = waiting.front(), network] { ServeVisitor(next, network); });
            waiting.pop_front();
        } else if (--visitors->second.served == 0) {
            _visitors.erase(visitors);
        }
    }

    void Serve(socket_t socket) {
        Connection client(socket, _ending, _settings.silence, _settings.head);
        bool isLast = true;
        process_request(client, true, isLast, [&client](httplib::Request& request) {
            FindNetwork(request, client.socket());
            PrepareHead(request);
            client.ExpectBody(request.get_header_value<uint64_t>("Content-Length"));
        });
    }

    const Settings _settings;
    httplib::TaskQueue* _threads = nullptr; // the library's, while it listens
    std::mutex _visitorsMutex;
    std::map<std::string, Visitors> _visitors;     // by network
    const int _ending = ::eventfd(0, EFD_CLOEXEC); // whoever waits for a client is told by it
    std::thread _accepting;
};

HttpServer::HttpServer(const Settings& settings)
    : _listener(std::make_unique<Listener>(settings)), _port(_listener->Bind()) {}

void HttpServer::Serve(const Answerer& answer) {
    _listener->Start(answer);
}

HttpServer::~HttpServer() = default;

} // namespace warren
