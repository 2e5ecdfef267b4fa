#pragma once

#include "engine/Json.h"

#include <cstddef>
#include <functional>
#include <map>
#include <string>
#include <utility>

// Requests and responses, independent of the HTTP library.
namespace warren {

struct IncomingRequest {
    std::string verb;
    int port = 0;     // the server's port on which the request arrived
    std::string path; // still percent-encoded, without the query
    std::map<std::string, std::string, std::less<>> query;
    std::string network; // the client's network: see Network.h

    // The body, compressed as it was sent. It is only received when `readBody` is called, which works once. The result
    // is shorter than `bodySize` if the connection was lost.
    size_t bodySize = 0;
    std::function<std::string()> readBody;

    // Sets a body that is already in memory.
    void SetBody(std::string bytes) {
        bodySize = bytes.size();
        readBody = [bytes = std::move(bytes)] { return bytes; };
    }

    // Headers; empty if they weren't sent.
    std::string id; // chosen by the client; a retried request has the same id
    std::string cookie;
    std::string deviceToken;
    std::string signature;
    std::string language; // two-letter code
    std::string knownETag;
    std::string replacedETags; // `If-Match`: versions that the client wants to replace
    std::string host;          // the name by which the client has reached this server
    std::string appVersion;
};

// Limits for JSON that clients send. The content of a level counts as one value.
inline constexpr JsonLimits UntrustedJsonLimits = {
    .values = 50'000, .comparisons = 500'000, .texts = TextLengths::AsDescribed};

// A file that is sent in parts, because it may be large and the client slow. `read` returns an empty text if it fails.
struct OutgoingFile {
    size_t size = 0;
    std::function<std::string(size_t from, size_t count)> read;
};

inline constexpr auto Html = "text/html; charset=utf-8";

struct OutgoingResponse {
    int status = 200;
    std::string json;
    std::string type = "application/json"; // content type of `json`, which holds HTML for web pages
    OutgoingFile file = {};                // if it isn't empty, the file is sent instead of `json`
    std::string eTag;                      // empty if the client shouldn't cache the response
    std::string cookie;                    // only set after a login
};

} // namespace warren
