#pragma once

#include "backend/records/Login.h"
#include "engine/RecordJson.h"

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <utility>

namespace httplib {
class Client;
}

namespace warren {

// Sends requests to the backend like a game with its own device and session.
class TestClient {
public:
    struct Answer {
        int status = 0; // 0 if there was no response
        std::string body;
        std::string eTag;

        template<class T> T As() const {
            Result<T> record = FromJson<T>(body);
            return record ? std::move(*record) : T();
        }
    };

    using Headers = std::map<std::string, std::string>;

    explicit TestClient(int port, std::string token = "0123456789abcdef0123456789abcdef");
    ~TestClient();

    // Connects from another loopback address, such as 127.0.0.2. The server treats each as a separate network.
    void MoveTo(const std::string& address);

    std::string deviceToken;
    std::string cookie;
    std::string language = "en";

    Answer Send(const std::string& verb, const std::string& path, const std::string& json = "",
                const Headers& more = {});

    ZBPLoginResponse LogInAsGuest();

    // Turns the guest into an account, and confirms its e-mail address. `dataFolder` is the server's. Returns the
    // user's id.
    std::string SignUp(const std::string& email, const std::filesystem::path& dataFolder);

    Answer LogIn(const std::string& email, const std::string& password);

private:
    std::unique_ptr<httplib::Client> _http;
};

} // namespace warren
