#pragma once

#include <string>
#include <string_view>

// The network of a client: the part of its address that one home or school has in common.
namespace warren::Network {

// Returns an IPv4 address as it is, and the first 48 bits of an IPv6 address, since one customer may get 65,536
// networks of 64 bits. Empty if `address` is invalid.
std::string Of(std::string_view address);

// The network of the client at the other end of the socket.
std::string OfClient(int socket);

// Whether the client runs on this machine, as a proxy does.
bool IsOnThisMachine(int socket);

// The network of the client that a proxy names in X-Forwarded-For. Only the last entry counts: the client may have sent
// the others.
std::string BehindProxy(std::string_view forwardedFor);

} // namespace warren::Network
