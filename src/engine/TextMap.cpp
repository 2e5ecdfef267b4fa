/*
 * Hashes strings in steps of eight bytes, with two random numbers that are drawn at the first call
 * and then kept, so equal strings hash equally for the whole run.
 */
#include "engine/TextMap.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <random>

namespace warren {

namespace {

struct Secret {
    uint64_t start;
    uint64_t factor;
};

Secret NewSecret() {
    std::random_device random;
    const auto next = [&random] { return uint64_t{random()} << 32 | random(); };
    // The lowest bit is set so that the factor can't be 0, which would turn every product into 0.
    return {next(), next() | 1};
}

// A 64-bit multiplication that mixes the upper half of the product into the lower.
uint64_t Mix(uint64_t state, uint64_t factor) {
    __extension__ using Product = unsigned __int128;
    const Product product = static_cast<Product>(state) * factor;
    return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

} // namespace

size_t TextHash::operator()(std::string_view text) const {
    static const Secret ThisRun = NewSecret();
    // The last word is filled up with zero bytes. Without the length, "a" and "a" followed by a
    // zero byte would hash equally.
    uint64_t hash = ThisRun.start ^ text.size();
    for (size_t begin = 0; begin < text.size(); begin += sizeof(uint64_t)) {
        uint64_t word = 0;
        std::memcpy(&word, text.data() + begin, std::min(sizeof word, text.size() - begin));
        hash = Mix(hash ^ word, ThisRun.factor);
    }
    return hash;
}

} // namespace warren
