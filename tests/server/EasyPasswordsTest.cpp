#include "server/EasyPasswords.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(EasyPasswordsTest, RefusesCommonWordsNamesAndAddresses) {
    for (const char* easy : {"12345678", "aaaaaaaa", "Qwerty123!", "Max-2014", "MaxMaxMax", "max.moritz@example.org",
                             "MaxMoritz1", "max.moritz@example.org1"})
        EXPECT_TRUE(IsEasyToGuess(easy, "Max", "max.moritz@example.org")) << easy;
    for (const char* good : {"correct horse", "maximal 14 carrots", "Moritz und Max"})
        EXPECT_FALSE(IsEasyToGuess(good, "Max", "max.moritz@example.org")) << good;
}

} // namespace
} // namespace warren
