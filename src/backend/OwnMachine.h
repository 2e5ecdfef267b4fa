#pragma once

#include <string>
#include <string_view>
#include <vector>

// The machine that the program runs on. It has several names, and other machines in the local network reach it by only
// some of them.
namespace warren::OwnMachine {

// All names of this machine, in lower case: "localhost", its host name, and its addresses in local networks.
std::vector<std::string> Names();

// All addresses of this server, beginning with the given one: "http://localhost:8080" is also "http://127.0.0.1:8080".
// A server on another machine has only the given address.
std::vector<std::string> AddressesOf(std::string_view server);

// Returns the server's address for other machines in the local network. It differs from the given one only if that is
// valid on this machine alone, such as "http://localhost:8080".
std::string ReachableAddress(std::string_view server);

} // namespace warren::OwnMachine
