/*
 * Checks how Network::BehindProxy reduces a forwarded address header to a network: the last
 * address of a list counts, its port is dropped, IPv6 addresses that differ in the fourth group
 * give the same result, and malformed input gives an empty string.
 */
#include "server/Network.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(NetworkTest, ReadsAllFormsOfForwardedAddresses) {
    const std::pair<const char*, const char*> known[] = {
        {"198.51.100.1, 203.0.113.7", "203.0.113.7"},
        {" 203.0.113.7:40112 ", "203.0.113.7"},
        {"::ffff:203.0.113.7", "203.0.113.7"},
        {"[::ffff:203.0.113.7]:443", "203.0.113.7"},
        {"2001:db8:77:1::7", "2001:db8:77::"},
        {"[2001:db8:77:2::7]", "2001:db8:77::"},
        {"198.51.100.1, [2001:db8:77:3::7]:443", "2001:db8:77::"},
        {"", ""},
        {"unknown", ""},
        {"[2001:db8", ""},
        {"203.0.113.7:1:2", ""},
    };
    for (const auto& [header, network] : known)
        EXPECT_EQ(Network::BehindProxy(header), network) << header;
}

} // namespace
} // namespace warren
