/*
 * Compares the signatures of a fixed body under two keys with known results, and checks that Gzip
 * restores its own output but refuses damaged or oversized data.
 */
#include "backend/Signature.h"
#include "backend/Gzip.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(SignatureTest, IsWhatTheBackendExpects) {
    const std::string body = R"({"email":"a@b.c"})";
    EXPECT_EQ(CreateSignature(body, std::string(32, 'T')), "u655TchDHjcaFetflUMknqz16b8287HwSiRTmEY+ExM=");
    EXPECT_EQ(CreateSignature(body, ""), "ue6cer45/6MlpZVuWJJ21jqF9M+UYlWJqY+EYjqGdLo=");
}

TEST(GzipTest, DecompressesItsOwnOutputAndRejectsDamage) {
    const std::string text(100'000, 'a');
    const std::string packed = Gzip::Compress(text);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(*Gzip::Decompress(packed, text.size()), text);
    EXPECT_EQ(*Gzip::Decompress(Gzip::Compress(""), 0), "");
    // No bytes at all count as an empty text, not as damage, although they aren't a gzip stream.
    EXPECT_EQ(*Gzip::Decompress("", 0), "");

    // The limit is inclusive: 100,000 was accepted above, 99,999 is not.
    EXPECT_FALSE(Gzip::Decompress(packed, text.size() - 1)) << "text above the size limit must be refused";
    EXPECT_FALSE(Gzip::Decompress(packed.substr(0, packed.size() - 1), text.size()))
        << "truncated data must be refused";
    EXPECT_FALSE(Gzip::Decompress(text, text.size())) << "data that isn't gzip must be refused";
}

} // namespace
} // namespace warren
