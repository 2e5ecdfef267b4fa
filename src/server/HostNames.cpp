#include "server/HostNames.h"

#include "core/StringExtensions.h"

#include <algorithm>
#include <arpa/inet.h>
#include <array>
#include <unistd.h>
#include <utility>

namespace warren {

namespace {

std::string_view WithoutPort(std::string_view host) {
    if (host.starts_with('['))
        return host.substr(1, host.find(']') - 1);
    return host.substr(0, host.find(':'));
}

bool IsAddress(const std::string& name) {
    std::array<unsigned char, sizeof(in6_addr)> bytes{};
    return ::inet_pton(AF_INET, name.c_str(), bytes.data()) == 1 ||
           ::inet_pton(AF_INET6, name.c_str(), bytes.data()) == 1;
}

} // namespace

HostNames::HostNames(std::vector<std::string> others) : _names(std::move(others)) {
    std::array<char, 256> own{};
    if (::gethostname(own.data(), own.size() - 1) == 0) {
        _names.emplace_back(own.data());
        _names.push_back(_names.back() + ".local");
    }
    _names.emplace_back("localhost");
    for (std::string& name : _names)
        name = StringExtensions::ToLower(name);
}

bool HostNames::Has(std::string_view host) const {
    const std::string name = StringExtensions::ToLower(WithoutPort(host));
    return name.empty() || IsAddress(name) || std::ranges::find(_names, name) != _names.end();
}

} // namespace warren
