/*
 * Collects the names of this machine and exchanges the host name in server addresses. An address
 * is split into Parts, its name is looked up among the machine's names, and With() inserts another
 * one while scheme, port and path stay. Nothing is cached, so each call sees the current network
 * interfaces.
 */
#include "backend/OwnMachine.h"

#include "core/StringExtensions.h"

#include <algorithm>
#include <arpa/inet.h>
#include <array>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <netinet/in.h>
#include <unistd.h>

namespace warren::OwnMachine {

namespace {

// The machine's IPv4 addresses in local networks. Leaves out loopback and tunnels.
std::vector<std::string> LocalNetworkAddresses() {
    ifaddrs* first = nullptr;
    if (::getifaddrs(&first) != 0)
        return {};
    // Frees the whole linked list on every way out. The loop only borrows its entries.
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> all(first, ::freeifaddrs);
    std::vector<std::string> addresses;
    for (const ifaddrs* each = first; each; each = each->ifa_next) {
        const bool isInLocalNetwork =
            (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & (IFF_LOOPBACK | IFF_POINTOPOINT));
        // An interface may have no address at all, so the pointer is checked before the family is
        // read.
        if (!isInLocalNetwork || !each->ifa_addr || each->ifa_addr->sa_family != AF_INET)
            continue;
        std::array<char, INET_ADDRSTRLEN> text{};
        ::inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(each->ifa_addr)->sin_addr, text.data(), text.size());
        addresses.emplace_back(text.data());
    }
    return addresses;
}

bool Has(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

// Splits an address into the host name and the text before and after it.
struct Parts {
    explicit Parts(std::string_view address) {
        const size_t scheme = address.find("://");
        const size_t begin = scheme == address.npos ? 0 : scheme + 3;
        const size_t end = std::min(address.find_first_of(":/", begin), address.size());
        before = address.substr(0, begin);
        // In lower case like Names(), because Has() compares exactly.
        name = StringExtensions::ToLower(address.substr(begin, end - begin));
        behind = address.substr(end);
    }
    std::string With(std::string_view other) const { return before + std::string(other) + behind; }

    std::string before;
    std::string name;
    std::string behind;
};

} // namespace

std::vector<std::string> Names() {
    std::vector<std::string> names = {"localhost", "127.0.0.1"};
    // Zeroed and one byte larger than the size passed on, so the name is terminated even if
    // gethostname() cuts it off.
    std::array<char, 256> own{};
    if (::gethostname(own.data(), own.size() - 1) == 0) {
        names.push_back(StringExtensions::ToLower(own.data()));
        names.push_back(names.back() + ".local");
    }
    std::ranges::move(LocalNetworkAddresses(), std::back_inserter(names));
    return names;
}

std::vector<std::string> AddressesOf(std::string_view server) {
    const Parts parts(server);
    std::vector<std::string> addresses = {std::string(server)};
    const std::vector<std::string> names = Names();
    if (Has(names, parts.name))
        std::ranges::transform(names, std::back_inserter(addresses),
                               [&](const auto& name) { return parts.With(name); });
    return addresses;
}

std::string ReachableAddress(std::string_view server) {
    const Parts parts(server);
    const std::vector<std::string> localAddresses = LocalNetworkAddresses();
    // Other machines can use a local network address, and any name that isn't this machine's. The
    // rest, such as "localhost", is replaced by the first local address, or kept if there is none.
    const bool reachesIt = Has(localAddresses, parts.name) || !Has(Names(), parts.name);
    return reachesIt || localAddresses.empty() ? std::string(server) : parts.With(localAddresses.front());
}

} // namespace warren::OwnMachine
