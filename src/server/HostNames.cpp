#include "server/HostNames.h"

#include "backend/OwnMachine.h"
#include "backend/WebRequest.h"
#include "core/StringExtensions.h"

#include <algorithm>
#include <arpa/inet.h>
#include <array>
#include <utility>

namespace warren {

namespace {

constexpr std::string_view EndOfScheme = "://";

std::string_view WithoutPort(std::string_view host) {
    if (host.starts_with('['))
        return host.substr(1, host.find(']') - 1);
    return host.substr(0, host.find_first_of(":/"));
}

bool IsAddress(const std::string& name) {
    std::array<unsigned char, sizeof(in6_addr)> bytes{};
    return ::inet_pton(AF_INET, name.c_str(), bytes.data()) == 1 ||
           ::inet_pton(AF_INET6, name.c_str(), bytes.data()) == 1;
}

} // namespace

HostNames::HostNames(std::vector<std::string> others, std::string host)
    : _host(others.empty() ? std::move(host) : others.front()), _names(std::move(others)) {
    std::ranges::move(OwnMachine::Names(), std::back_inserter(_names));
    for (std::string& name : _names) {
        name = StringExtensions::ToLower(name);
        const size_t scheme = name.find(EndOfScheme);
        if (scheme == name.npos)
            continue;
        const std::string address = Url::ServerAddress(name);
        if (_publicAddress.empty())
            _publicAddress = address;
        name = WithoutPort(std::string_view(address).substr(scheme + EndOfScheme.size()));
    }
}

bool HostNames::Has(std::string_view host) const {
    const std::string name = StringExtensions::ToLower(WithoutPort(host));
    return name.empty() || IsAddress(name) || std::ranges::find(_names, name) != _names.end();
}

// Looks up the address each time, because it may change while the server runs.
std::string HostNames::ReachableAddress(int port) const {
    if (!_publicAddress.empty())
        return _publicAddress;
    const std::string behind = ":" + std::to_string(port);
    return "http://" + (_host == "0.0.0.0" ? OwnMachine::ReachableAddress("localhost" + behind) : _host + behind);
}

} // namespace warren
