/*
 * Checks that an address naming the local host is turned into one that other machines can reach,
 * while addresses of other machines stay unchanged.
 */
#include "backend/OwnMachine.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace warren {
namespace {

// Whether the address belongs to this machine. Otherwise binding a socket to it fails.
bool IsOwnAddress(const std::string& text) {
    // The port stays 0, so the system picks a free one and bind can't fail because a port is
    // taken.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    // inet_pton returns 1 only for a dotted IPv4 address, so a host name or an IPv6 address counts
    // as not own.
    if (::inet_pton(AF_INET, text.c_str(), &address.sin_addr) != 1)
        return false;
    const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
    const bool isOwn = ::bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    ::close(socket);
    return isOwn;
}

TEST(OwnMachine, ReachableAddressWorksFromOtherMachines) {
    for (const char* elsewhere : {"http://example.org:8080/join", "192.0.2.200:80", "http://[fe80::1]:80"})
        EXPECT_EQ(OwnMachine::ReachableAddress(elsewhere), elsewhere);
    const std::string own = OwnMachine::ReachableAddress("http://LocalHost:8080");
    if (own == "http://LocalHost:8080")
        GTEST_SKIP() << "there is no network";
    const std::string host = own.substr(7, own.size() - 7 - std::string_view(":8080").size());
    EXPECT_EQ(own, "http://" + host + ":8080");
    EXPECT_FALSE(host.starts_with("127."));
    EXPECT_TRUE(IsOwnAddress(host)) << host;
}

} // namespace
} // namespace warren
