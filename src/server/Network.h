#pragma once

#include <string>
#include <string_view>

// Where somebody is, as far as an address tells: all of one house or school have theirs in common.
namespace warren::Network {

// Whoever has an address of the sixth version has all that begin alike: one customer may get 65,536 lines, and counts
// as one. Where a street shares them, it is one as behind an address of the fourth. Empty for what is no address.
std::string Of(std::string_view address);

// The one whose socket is at the other end.
std::string OfClient(int socket);

// Whether both ends are here.
bool IsOnThisMachine(int socket);

// Whether both ends have one address, as those have who ask on this machine and choose none.
bool IsSameAtBothEnds(int socket);

// The one for whom a proxy asks, as its header says. What stands there before the last entry anybody could have sent.
std::string BehindProxy(std::string_view forwardedFor);

} // namespace warren::Network
