#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// Names are compared without regard to case.
class HttpHeaders {
public:
    // Replaces a header of that name. Control characters are left out, so that a value never begins another header.
    void Set(std::string_view name, std::string_view value);
    void Remove(std::string_view name);

    // Empty when there is none.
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
    int timeoutSeconds = 0; // for the whole request; 0 waits as long as something arrives

    // A request whose headers hold secrets must not carry them to wherever an answer points.
    bool followsRedirects = false;

    // What an answer that gets lost would cost the player (see RequestIds).
    enum class Stake : int32_t {
        Nothing,
        Deal,      // he pays or gets something, and sees by his account how it went
        FirstStep, // only begins a deal: the next request of its area settles it
        Gift,      // only the answer gives it to him: a new level, or one to play
    };
    Stake stake = Stake::Nothing;

    bool mayHaveNoAnswer = false; // the backend may have nothing to say to it
};

struct WebResponse {
    int statusCode = 0; // 0 when no whole answer came
    HttpHeaders headers = {};
    std::string text = {};
    std::string errorText = {}; // why no whole answer came, or how the status refuses; empty for a good one
    std::string elsewhere = {}; // where the answer points, and nobody has followed
    bool wasSilent = false;     // for too long
};

namespace Url {

// For whatever is put into a path or a query: an id, a token, what a player typed.
std::string Escape(std::string_view piece);

// "/levels/7?x=1" of "https://host/levels/7?x=1"; "/" where the address has no path.
std::string PathAndQuery(std::string_view url);

// Of a server, as people copy it: "192.168.0.5:8080", "http://192.168.0.5:8080/join" or the link of a level there.
// Paths can be appended to it.
std::string ServerAddress(std::string_view copied);

} // namespace Url

} // namespace warren
