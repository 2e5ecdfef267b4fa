#pragma once

#include <functional>
#include <map>
#include <string>

// What goes in and out, whatever carries it.
namespace warren {

struct IncomingRequest {
    std::string verb;
    int port = 0;     // of the server, at which it arrived
    std::string path; // still percent-encoded, without the query
    std::map<std::string, std::string, std::less<>> query;
    std::string body; // as it was sent

    // Headers; empty when they were not sent.
    std::string cookie;
    std::string deviceToken;
    std::string signature;
    std::string language;
    std::string knownETag;
    std::string appVersion;
};

struct OutgoingAnswer {
    int status = 200;
    std::string json;
    std::string type = "application/json"; // of what stands in `json`: a few answers are for browsers
    std::string file = {};                 // the bytes of one, instead of JSON
    std::string eTag;                      // empty for most: the client would keep the answer
    std::string cookie;                    // only after a login
};

} // namespace warren
