#pragma once

#include "engine/Json.h"

#include <cstddef>
#include <functional>
#include <map>
#include <string>
#include <utility>

// What goes in and out, whatever carries it.
namespace warren {

struct IncomingRequest {
    std::string verb;
    int port = 0;     // of the server, at which it arrived
    std::string path; // still percent-encoded, without the query
    std::map<std::string, std::string, std::less<>> query;
    std::string network; // of whoever sent it: his address, or what all addresses of his line have in common

    // The body, as it is sent. It stays with the client until somebody asks for it, once; a shorter one has been cut
    // off.
    size_t bodySize = 0;
    std::function<std::string()> readBody;

    // For a request that doesn't come over a network.
    void SetBody(std::string bytes) {
        bodySize = bytes.size();
        readBody = [bytes = std::move(bytes)] { return bytes; };
    }

    // Headers; empty when they were not sent.
    std::string id; // the client's, the same when it asks again because it got no answer
    std::string cookie;
    std::string deviceToken;
    std::string signature;
    std::string language; // its two letters, whatever else a browser says
    std::string knownETag;
    std::string replacedETags; // what he means to replace, if he says so
    std::string host;          // what the client calls this server: only to be said to himself
    std::string appVersion;
};

// What one body may describe. The content of a level counts as one value.
inline constexpr JsonLimits UntrustedJsonLimits = {
    .values = 50'000, .comparisons = 500'000, .texts = TextLengths::AsDescribed};

// Read as it is sent: it may be large, and those who fetch it many and slow. A piece is only empty when it can't be
// read.
struct OutgoingFile {
    size_t size = 0;
    std::function<std::string(size_t from, size_t count)> read;
};

inline constexpr auto Html = "text/html; charset=utf-8";

struct OutgoingResponse {
    int status = 200;
    std::string json;
    std::string type = "application/json"; // of what stands in `json`: a few answers are for browsers
    OutgoingFile file = {};                // instead of JSON
    std::string eTag;                      // empty for most: the client would keep the answer
    std::string cookie;                    // only after a login
};

} // namespace warren
