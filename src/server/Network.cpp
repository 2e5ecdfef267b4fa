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

// An address of the fourth version may come dressed as one of the sixth.
std::string Plain(const std::string& address) {
    constexpr std::string_view Dress = "::ffff:";
    return address.starts_with(Dress) ? address.substr(Dress.size()) : address;
}

std::string AddressOf(int socket, decltype(::getpeername)* end) {
    sockaddr_storage address{};
    socklen_t length = sizeof address;
    if (end(socket, reinterpret_cast<sockaddr*>(&address), &length) != 0)
        return {};
    std::array<char, INET6_ADDRSTRLEN> text{};
    const void* bytes = address.ss_family == AF_INET6
                            ? static_cast<const void*>(&reinterpret_cast<sockaddr_in6&>(address).sin6_addr)
                            : &reinterpret_cast<sockaddr_in&>(address).sin_addr;
    ::inet_ntop(address.ss_family, bytes, text.data(), text.size());
    return Plain(text.data());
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
    std::array<char, INET6_ADDRSTRLEN> text{};
    return ::inet_ntop(AF_INET6, bytes.data(), text.data(), text.size());
}

std::string OfClient(int socket) {
    return Of(AddressOf(socket, ::getpeername));
}

bool IsOnThisMachine(int socket) {
    const std::string client = AddressOf(socket, ::getpeername);
    return client.starts_with("127.") || (!client.empty() && client == AddressOf(socket, ::getsockname));
}

std::string BehindProxy(std::string_view forwardedFor) {
    return Of(StringExtensions::Trim(forwardedFor.substr(forwardedFor.rfind(',') + 1)));
}

} // namespace warren::Network
