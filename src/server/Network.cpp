#include "server/Network.h"

#include "core/StringExtensions.h"

#include <algorithm>
#include <arpa/inet.h>
#include <array>
#include <netinet/in.h>
#include <span>
#include <sys/socket.h>

namespace warren::Network {

namespace {

std::string Text(int version, const void* address) {
    std::array<char, INET6_ADDRSTRLEN> text{};
    return ::inet_ntop(version, address, text.data(), text.size());
}

// Converts an IPv4-mapped IPv6 address to plain IPv4.
std::string Plain(const std::string& address) {
    in6_addr mapped{};
    return ::inet_pton(AF_INET6, address.c_str(), &mapped) == 1 && IN6_IS_ADDR_V4MAPPED(&mapped)
               ? Text(AF_INET, &mapped.s6_addr[sizeof(in6_addr) - sizeof(in_addr)])
               : address;
}

std::string AddressOf(int socket, decltype(::getpeername)* end) {
    sockaddr_storage address{};
    socklen_t length = sizeof address;
    if (end(socket, reinterpret_cast<sockaddr*>(&address), &length) != 0)
        return {};
    const void* bytes = address.ss_family == AF_INET6
                            ? static_cast<const void*>(&reinterpret_cast<sockaddr_in6&>(address).sin6_addr)
                            : &reinterpret_cast<sockaddr_in&>(address).sin_addr;
    return Plain(Text(address.ss_family, bytes));
}

// Removes the port that some proxies add: "1.2.3.4:567" or "[2001:db8::7]:567".
std::string_view WithoutPort(std::string_view address) {
    if (address.starts_with('['))
        return address.substr(1, address.find(']') - 1);
    const size_t colon = address.find(':');
    return colon == address.rfind(':') ? address.substr(0, colon) : address;
}

} // namespace

std::string Of(std::string_view address) {
    constexpr size_t BytesInCommon = 6;
    std::string plain = Plain(std::string(address));
    std::array<unsigned char, sizeof(in6_addr)> bytes{};
    if (::inet_pton(AF_INET, plain.c_str(), bytes.data()) == 1)
        return plain;
    if (::inet_pton(AF_INET6, plain.c_str(), bytes.data()) != 1)
        return {};
    std::ranges::fill(std::span(bytes).subspan(BytesInCommon), 0);
    return Text(AF_INET6, bytes.data());
}

std::string OfClient(int socket) {
    return Of(AddressOf(socket, ::getpeername));
}

bool IsOnThisMachine(int socket) {
    const std::string client = AddressOf(socket, ::getpeername);
    return !client.empty() && client == AddressOf(socket, ::getsockname);
}

std::string BehindProxy(std::string_view forwardedFor) {
    const std::string address = StringExtensions::Trim(forwardedFor.substr(forwardedFor.rfind(',') + 1));
    return Of(WithoutPort(address));
}

} // namespace warren::Network
