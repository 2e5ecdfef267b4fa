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

// Speaks to the backend as the game does: one device, one session.
class TestClient {
public:
    struct Answer {
        int status = 0; // 0 when none came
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

    // Another one of this machine's own, such as 127.0.0.2, is another house to the server.
    void MoveTo(const std::string& address);

    std::string deviceToken;
    std::string cookie;
    std::string language = "en";

    Answer Send(const std::string& verb, const std::string& path, const std::string& json = "",
                const Headers& more = {});

    ZBPLoginResponse LogInAsGuest();

    // Makes an account of the guest, whose letter is answered; the folder is the server's. Returns his id.
    std::string SignUp(const std::string& email, const std::filesystem::path& dataFolder);

    Answer LogIn(const std::string& email, const std::string& password);

private:
    std::unique_ptr<httplib::Client> _http;
};

} // namespace warren
