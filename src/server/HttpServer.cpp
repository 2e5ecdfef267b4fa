#include "server/HttpServer.h"

#include "server/Connection.h"
#include "server/Network.h"
#include "server/Seats.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <fcntl.h>
#include <limits>
#include <memory>
#include <netinet/tcp.h>
#include <poll.h>
#include <stdexcept>
#include <string_view>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

namespace warren {

namespace {

constexpr size_t MostBytes = 16 << 20;

// In place of what the client has said: the library would pack the answers itself, all at a time.
constexpr auto TakesGzip = "Takes-Gzip";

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
                             .network = request.remote_addr,
                             .bodySize = request.get_header_value<uint64_t>("Content-Length"),
                             .readBody = [] { return std::string(); },
                             .hasLeft = [&request] { return !request.progress(0, 0); },
                             .id = request.get_header_value("Request-Id"),
                             .cookie = request.get_header_value("Cookie"),
                             .deviceToken = request.get_header_value("Device-Token"),
                             .signature = request.get_header_value("Signature"),
                             .language = request.get_header_value("Accept-Language").substr(0, 2),
                             .knownETag = request.get_header_value("If-None-Match"),
                             .replacedETags = request.get_header_value("If-Match"),
                             .takesGzip = request.has_header(TakesGzip),
                             .host = request.get_header_value("Host"),
                             .appVersion = request.get_header_value("App-Version")};
    incoming.query.insert(request.params.begin(), request.params.end());
    return incoming;
}

std::string ReadBody(const httplib::ContentReader& reader, size_t size) {
    std::string body;
    body.reserve(size);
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
        if (answer.isPacked)
            response.set_header("Content-Encoding", "gzip");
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

// The library trusts the head: it would read without end, unfold without end, or take a body for the next request.
// Gives the size of the body.
size_t PrepareHead(httplib::Request& request) {
    if (request.has_header("Transfer-Encoding"))
        throw BadHead{411, "Length Required"};
    const auto hasBlank = [](const auto& header) { return header.first.find_first_of(" \t") != std::string::npos; };
    if (std::ranges::any_of(request.headers, hasBlank)) // a proxy may have taken it for the length
        throw BadHead{400, "Bad Request"};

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
    if (request.get_header_value("Accept-Encoding").find("gzip") != std::string::npos)
        request.headers.emplace(TakesGzip, "");
    request.headers.erase("Accept-Encoding");
    request.headers.erase("Content-Type"); // always JSON
    request.path = "/";                    // the one route of the library
    return length;
}

} // namespace

class HttpServer::Listener : public httplib::Server {
public:
    explicit Listener(const Settings& settings)
        : _settings(settings), _seats(settings.connections, settings.longestLine,
                                      [this](const std::string& network) { _refuseOneOf(network); }) {
        set_tcp_nodelay(true);                       // or each answer takes 40 ms
        set_socket_options([this](socket_t socket) { // the library would share the port with another server
            constexpr int Yes = 1;
            ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &Yes, sizeof Yes);
            if (!_doors.empty())
                ::setsockopt(socket, SOL_SOCKET, SO_REUSEPORT, &Yes, sizeof Yes);
            constexpr int MostOfAnswer = 256 << 10; // the system would hold megabytes for each client who doesn't read
            ::setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &MostOfAnswer, sizeof MostOfAnswer);
        });
        set_keep_alive_max_count(std::numeric_limits<int>::max());
        set_keep_alive_timeout(std::chrono::ceil<std::chrono::seconds>(settings.idleTime).count());
    }

    void AnswerWith(Answerer answer, Refuser refuseOneOf) {
        _refuseOneOf = std::move(refuseOneOf);
        Get("/", [this, answer](const httplib::Request& request, httplib::Response& response) {
            Write(response, answer(ToIncoming(request)));
            SayWhetherLast(response);
        });
        const auto handle = [this, answer = std::move(answer)](const httplib::Request& request,
                                                               httplib::Response& response,
                                                               const httplib::ContentReader& reader) {
            IncomingRequest incoming = ToIncoming(request);
            bool isRead = incoming.bodySize == 0;
            incoming.readBody = [&] {
                isRead = true;
                return ReadBody(reader, incoming.bodySize);
            };
            Write(response, answer(incoming));
            SayWhetherLast(response);
            if (!isRead)
                response.set_header("Connection", "close");
        };
        Post("/", handle).Put("/", handle).Delete("/", handle);
    }

    int Bind() {
        int port = _settings.port;
        if (port == 0 || !bind_to_port(_settings.host, port))
            port = port == 0 || _settings.takesOtherPort ? bind_to_any_port(_settings.host) : -1;
        if (port < 0)
            throw CantBeOpened(_settings.port);
        OpenDoors(port);
        return port;
    }

    void Start() {
        _accepting = std::thread([this] { Accept(); });
        for (size_t i = 0; i < _settings.connections; ++i)
            _serving.emplace_back([this] {
                while (const std::unique_ptr<Connection> client = _seats.Next()) {
                    Serve(*client);
                    _seats.Leave(*client);
                }
            });
    }

    void Stop() {
        constexpr std::chrono::seconds ToFinish{2};
        _seats.Close();
        _isShut = true;
        for (const pollfd& door : _doors)
            ::shutdown(door.fd, SHUT_RDWR);
        if (_accepting.joinable())
            _accepting.join();
        for (const pollfd& door : _doors)
            ::close(door.fd);
        _seats.Empty(ToFinish);
        for (std::thread& each : _serving)
            each.join();
    }

private:
    std::runtime_error CantBeOpened(int port) const {
        return std::runtime_error("port " + std::to_string(port) + " of " + _settings.host + " can't be opened");
    }

    // Whoever finds no place before a door tries again after a second, then after two more. How many places there are
    // is the system's setting, so a flood of connections finds several doors. The port stays ours alone: the first was
    // opened for one that shares it with nobody.
    void OpenDoors(int port) {
        constexpr size_t Doors = 4;
        constexpr int Yes = 1;
        constexpr int AsManyAsTheSystemAllows = 65'535;
        constexpr int SecondsToAsk = 1; // until then nobody knows for whom a proxy has come
        _doors.push_back({svr_sock_, POLLIN, 0});
        ::setsockopt(svr_sock_, SOL_SOCKET, SO_REUSEPORT, &Yes, sizeof Yes);
        while (_doors.size() < Doors) {
            if (!bind_to_port(_settings.host, port))
                throw CantBeOpened(port);
            _doors.push_back({svr_sock_, POLLIN, 0});
        }
        for (const pollfd& door : _doors) {
            ::listen(door.fd, AsManyAsTheSystemAllows); // the library lets five wait
            ::setsockopt(door.fd, IPPROTO_TCP, TCP_DEFER_ACCEPT, &SecondsToAsk, sizeof SecondsToAsk);
            ::fcntl(door.fd, F_SETFL, O_NONBLOCK);
        }
    }

    void Accept() {
        while (true) {
            // Those who keep us waiting make room after a while.
            ::poll(_doors.data(), _doors.size(), _seats.HasLine() ? 20 : -1);
            if (_isShut)
                return;
            std::vector<std::unique_ptr<Connection>> clients = LetIn();
            if (clients.empty())
                std::this_thread::sleep_for(std::chrono::milliseconds(1)); // as many files are open as may be
            _seats.Expect(std::move(clients));
        }
    }

    // All who have come meanwhile get in line at once: the busy threads may hold this one up each time.
    std::vector<std::unique_ptr<Connection>> LetIn() {
        constexpr int MostByDoor = 64;
        const auto makeRoom = [this](const Connection& client) {
            _seats.MakeRoom();
            if (client.Held() > 0)
                _seats.SaveMemory();
        };
        std::vector<std::unique_ptr<Connection>> clients;
        for (const pollfd& door : _doors) {
            for (int i = 0; i < MostByDoor && door.revents != 0; ++i) {
                const int socket = ::accept4(door.fd, nullptr, nullptr, SOCK_CLOEXEC);
                if (socket < 0)
                    break;
                clients.push_back(std::make_unique<Connection>(socket, makeRoom));
            }
        }
        return clients;
    }

    // Somebody may have got in line meanwhile. He would ask in vain if the answer didn't tell.
    void SayWhetherLast(httplib::Response& response) {
        if (_seats.MayStay(*_client))
            return;
        response.set_header("Connection", "close");
        _isLast = true;
    }

    void Serve(Connection& connection) {
        _client = &connection;
        _isLast = false;
        while (!_isLast && connection.WaitForRequest(_settings.idleTime, _settings.requestTime)) {
            try {
                const auto prepare = [&](httplib::Request& request) {
                    FindNetwork(request, connection.socket());
                    connection.ExpectBody(PrepareHead(request));
                    request.progress = [&connection](uint64_t, uint64_t) { return !connection.HasLeft(); };
                    _seats.BeginRequest(connection, request.remote_addr);
                    if (!_seats.MaySend(connection))
                        throw BadHead{429, "Too Many Requests"};
                };
                if (!process_request(connection, false, _isLast, prepare))
                    return;
                _seats.EndRequest(connection);
            } catch (const BadHead& head) {
                connection.Refuse(head.status, head.reason);
                return;
            }
            if (connection.HasUnreadBody()) {
                connection.TakeLeave();
                return;
            }
        }
    }

    const Settings _settings;
    Refuser _refuseOneOf;
    Seats _seats;
    std::vector<pollfd> _doors;
    std::atomic<bool> _isShut = false;
    std::thread _accepting;
    std::vector<std::thread> _serving; // a client each
    static thread_local Connection* _client;
    static thread_local bool _isLast; // his request
};

thread_local Connection* HttpServer::Listener::_client = nullptr;
thread_local bool HttpServer::Listener::_isLast = false;

HttpServer::HttpServer(const Settings& settings)
    : _listener(std::make_unique<Listener>(settings)), _port(_listener->Bind()) {}

void HttpServer::Serve(Answerer answer, Refuser refuseOneOf) {
    _listener->AnswerWith(std::move(answer), std::move(refuseOneOf));
    _listener->Start();
}

HttpServer::~HttpServer() {
    _listener->Stop();
}

} // namespace warren
