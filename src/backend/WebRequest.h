#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// The headers of a request or response. Their names are case-insensitive.
class HttpHeaders {
public:
    // Replaces a header with the same name. Removes control characters from the value, to prevent header injection.
    void Set(std::string_view name, std::string_view value);
    void Remove(std::string_view name);

    // Empty if there is no such header.
    std::string_view Get(std::string_view name) const;

    auto begin() const { return _headers.begin(); }
    auto end() const { return _headers.end(); }

private:
    std::vector<std::pair<std::string, std::string>> _headers;
};

struct WebRequest {
    std::string method = "GET";
    std::string url = {};
    HttpHeaders headers = {};
    std::string body = {};
    int timeoutSeconds = 0; // for the whole request; if 0, only a stalled transfer times out

    // Leave this off if the headers contain secrets, because they would be sent to the redirect's target.
    bool followsRedirects = false;

    // What the player would lose if the response got lost (see RequestIds).
    enum class Stake : int32_t {
        Nothing,
        Deal,      // the player pays or gets something, and his account shows the outcome
        FirstStep, // the first of two requests for one deal, such as creating a purchase that is validated next
        Gift,      // the player gets a level to play or edit; if the response is lost, only a retry brings it
    };
    Stake stake = Stake::Nothing;

    bool mayHaveNoAnswer = false; // an empty response is valid
};

struct WebResponse {
    int statusCode = 0; // 0 if no complete response arrived
    HttpHeaders headers = {};
    std::string text = {};
    std::string errorText = {}; // why the response is incomplete, or the status if it is an error; empty for a success
    std::string elsewhere = {}; // target of a redirect that wasn't followed
    bool wasSilent = false;     // the request timed out
};

namespace Url {

// Escapes text for use in a path or query, such as an id, a token or something that a player has typed.
std::string Escape(std::string_view piece);

// Returns "/levels/7?x=1" for "https://host/levels/7?x=1", and "/" if the address has no path.
std::string PathAndQuery(std::string_view url);

// Extracts the address of a server from text that a player has copied: "192.168.0.5:8080",
// "http://192.168.0.5:8080/join" or the link to a level there. Paths can be appended to the result.
std::string ServerAddress(std::string_view copied);

} // namespace Url

} // namespace warren
