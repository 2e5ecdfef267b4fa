#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The names by which clients may reach this server. Requests for other names are refused: a malicious web page could
// point its own domain to this machine, and send requests from the browsers of its visitors.
class HostNames {
public:
    // `others` are accepted in addition to the machine's own names, "localhost" and all IP addresses. One of them may
    // be the URL of a proxy: "https://game.example.org". `host` is the address on which the server listens; "0.0.0.0"
    // for all.
    HostNames(std::vector<std::string> others, std::string host);

    // `host` is a request's Host header, with or without a port. A missing header is accepted, because the check only
    // protects browsers, which always send it.
    bool Has(std::string_view host) const;

    // The first URL among the names that were given to the constructor, such as that of a proxy. Empty if there is
    // none.
    const std::string& PublicAddress() const { return _publicAddress; }

    // The URL by which other machines can reach this server: the public address, or else "http://192.168.1.7:8080".
    // Never uses a request's Host header, since an attacker could choose it.
    std::string ReachableAddress(int port) const;

    // Whether only this machine can reach the server, as when it is part of a game.
    bool IsOnlyHere() const { return _publicAddress.empty() && _host.starts_with("127."); }

private:
    std::string _publicAddress;
    std::string _host;               // the first name that was given, or else the address on which the server listens
    std::vector<std::string> _names; // in lower case
};

} // namespace warren
