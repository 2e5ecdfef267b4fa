#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What this machine is called. A web page elsewhere can give its own name our address, and would then speak to us as if
// it were ours, from the browser of anybody who looks at it.
class HostNames {
public:
    // Beside its own, "localhost" and whatever is an address, which nobody else can claim. One may be the whole address
    // by which a proxy serves for it: "https://game.example.org". `host` is where it listens; "0.0.0.0" is everywhere.
    HostNames(std::vector<std::string> others, std::string host);

    // As a request says it, with a port or without. No browser leaves it out.
    bool Has(std::string_view host) const;

    // The whole address that was given; empty for most.
    const std::string& PublicAddress() const { return _publicAddress; }

    // By which others reach it, if it lets them in: that one, or else "http://192.168.1.7:8080". What a request calls
    // it could lead them elsewhere.
    std::string ReachableAddress(int port) const;

    // Nobody else gets there: it is the backend of a game, and ends with it.
    bool IsOnlyHere() const { return _publicAddress.empty() && _host.starts_with("127."); }

private:
    std::string _publicAddress;
    std::string _host;               // a name that was given for it, or where it listens
    std::vector<std::string> _names; // in lower case
};

} // namespace warren
