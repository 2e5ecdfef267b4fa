/*
 * Sends requests over HTTP in the form that the backend expects: device token and language in
 * headers, JSON that is signed and then compressed, and the cookie of the current session. Send
 * does all this, and the calls for logging in and signing up fill in a record and pass it on to
 * Send. The public fields are read anew for each request, so a test can change device, language or
 * session between two calls. Both ways to log in drop the cookie first, so they don't go out as
 * part of an earlier session.
 */
#pragma once

#include "LetterReader.h"

#include "backend/Gzip.h"
#include "backend/Signature.h"
#include "backend/records/Login.h"
#include "engine/RecordJson.h"

#include <filesystem>
#include <httplib.h>
#include <string>
#include <utility>

namespace warren {

// Speaks to the backend as the game does: one device, one session.
class TestClient {
public:
    struct Answer {
        int status = 0; // 0 when none came
        std::string body;
        std::string eTag;

        // A body that can't be read as T gives an empty T. A refused request thus shows as default
        // values, such as an empty id, and only the status tells why.
        template<class T> T As() const {
            Result<T> record = FromJson<T>(body);
            return record ? std::move(*record) : T();
        }
    };

    explicit TestClient(int port, std::string token = "0123456789abcdef0123456789abcdef")
        : deviceToken(std::move(token)), _http("127.0.0.1", port) {
        // Small requests go out at once instead of waiting to be joined with later data.
        _http.set_tcp_nodelay(true);
        _http.set_keep_alive(true);
    }

    // Another one of this machine's own, such as 127.0.0.2, is another house to the server.
    void MoveTo(const std::string& address) {
        // A connection that was kept alive would still come from the old address, so it has to be
        // closed first.
        _http.stop();
        _http.set_interface(address);
    }

    std::string deviceToken;
    std::string cookie;
    std::string language = "en";

    Answer Send(const std::string& verb, const std::string& path, const std::string& json = "",
                const httplib::Headers& more = {}) {
        httplib::Request request;
        request.method = verb;
        request.path = path;
        request.headers = more;
        request.headers.emplace("Device-Token", deviceToken);
        request.headers.emplace("Accept-Language", language);
        if (!cookie.empty())
            request.headers.emplace("Cookie", cookie);
        // Set even if there is no JSON; then the request has neither a signature nor a body.
        if (verb == "POST" || verb == "PUT")
            request.headers.emplace("Content-Encoding", "gzip");
        if (!json.empty()) {
            // The signature is made from the plain JSON, before compression, and from the token
            // that is sent along.
            request.headers.emplace("Signature", CreateSignature(json, deviceToken));
            request.body = Gzip::Compress(json);
        }
        const httplib::Result result = _http.send(request);
        // Without an answer the status stays 0, and the cookie is kept as it was.
        if (!result)
            return {};
        // An answer without this header leaves the session as it is.
        if (result->has_header("Set-Cookie"))
            cookie = result->get_header_value("Set-Cookie");
        return {result->status, result->body, result->get_header_value("ETag")};
    }

    ZBPLoginResponse LogInAsGuest() {
        cookie.clear();
        LoginRequest request;
        request.device.token = deviceToken;
        return Send("POST", "/users/login/v2/guest", ToJson(request)).As<ZBPLoginResponse>();
    }

    // Makes an account of the guest, whose letter is answered; the folder is the server's. Returns his id.
    std::string SignUp(const std::string& email, const std::filesystem::path& dataFolder) {
        CreateAccountRequest request;
        request.email = email;
        request.password = "correct horse";
        request.usernameDisplay = "Ada";
        const std::string id = Send("POST", "/users/signup", ToJson(request)).As<User>().id;
        FollowLetter(dataFolder, "confirm-" + id);
        return id;
    }

    Answer LogIn(const std::string& email, const std::string& password) {
        cookie.clear();
        LoginRequest request;
        request.email = email;
        request.password = password;
        request.device.token = deviceToken;
        return Send("POST", "/users/login/v2", ToJson(request));
    }

private:
    httplib::Client _http;
};

} // namespace warren
