#pragma once

#include <string>
#include <string_view>
#include <vector>

// The machine that the program runs on. Here it has several names, and friends in the house need yet another one.
namespace warren::OwnMachine {

// In lower case: "localhost", what it is called, and the addresses that it has in the house.
std::vector<std::string> Names();

// All addresses of the same server, as it is given first: "http://localhost:8080" is "http://127.0.0.1:8080", too. One
// that is elsewhere has only that one.
std::vector<std::string> AddressesOf(std::string_view server);

// The one by which others in the house reach it: as it is given, unless only this machine knows it by that.
std::string ReachableAddress(std::string_view server);

} // namespace warren::OwnMachine
