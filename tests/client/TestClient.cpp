#include "TestClient.h"

#include "EmailReader.h"

#include "backend/Gzip.h"
#include "backend/Signature.h"

#include <httplib.h>

namespace warren {

TestClient::TestClient(int port, std::string token)
    : deviceToken(std::move(token)), _http(std::make_unique<httplib::Client>("127.0.0.1", port)) {
    _http->set_tcp_nodelay(true);
    _http->set_read_timeout(std::chrono::minutes(1)); // waits this long, because the machine may be busy
}

TestClient::~TestClient() = default;

void TestClient::MoveTo(const std::string& address) {
    _http->stop();
    // Chooses a port only when connecting. Otherwise each closed connection would block a port for a minute.
    _http->set_socket_options([](socket_t socket) {
        constexpr int Yes = 1;
        ::setsockopt(socket, IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &Yes, sizeof Yes);
    });
    _http->set_interface(address);
}

TestClient::Answer TestClient::Send(const std::string& verb, const std::string& path, const std::string& json,
                                    const Headers& more) {
    httplib::Request request;
    request.method = verb;
    request.path = path;
    request.headers.insert(more.begin(), more.end());
    request.headers.emplace("Device-Token", deviceToken);
    request.headers.emplace("Accept-Language", language);
    if (!cookie.empty())
        request.headers.emplace("Cookie", cookie);
    if (verb == "POST" || verb == "PUT")
        request.headers.emplace("Content-Encoding", "gzip");
    if (!json.empty()) {
        request.headers.emplace("Signature", CreateSignature(json, deviceToken));
        request.body = Gzip::Compress(json);
    }
    const httplib::Result result = _http->send(request);
    if (!result)
        return {};
    if (result->has_header("Set-Cookie"))
        cookie = result->get_header_value("Set-Cookie");
    return {result->status, result->body, result->get_header_value("ETag")};
}

ZBPLoginResponse TestClient::LogInAsGuest() {
    cookie.clear();
    LoginRequest request;
    request.device.token = deviceToken;
    return Send("POST", "/users/login/v2/guest", ToJson(request)).As<ZBPLoginResponse>();
}

std::string TestClient::SignUp(const std::string& email, const std::filesystem::path& dataFolder) {
    CreateAccountRequest request;
    request.email = email;
    request.password = "correct horse";
    request.usernameDisplay = "Ada";
    const User user = Send("POST", "/users/signup", ToJson(request)).As<User>();
    FollowEmailLink(dataFolder, "confirm-" + user.id);
    return user.id;
}

TestClient::Answer TestClient::LogIn(const std::string& email, const std::string& password) {
    cookie.clear();
    LoginRequest request;
    request.email = email;
    request.password = password;
    request.device.token = deviceToken;
    return Send("POST", "/users/login/v2", ToJson(request));
}

} // namespace warren
