/*
 * Draws numbers from one generator for the whole program, which `NewSeed` seeds on first use.
 */
#include "core/SharedRandom.h"

#include <limits>
#include <random>

namespace warren::SharedRandom {

Random& Generator() {
    static Random generator(NewSeed());
    return generator;
}

float Between(float from, float to) {
    // Dividing by the largest value lets the share reach exactly 1.
    const double share = Generator().Next() / static_cast<double>(std::numeric_limits<uint32_t>::max());
    return static_cast<float>(from + (static_cast<double>(to) - from) * share);
}

int32_t NewSeed() {
    return static_cast<int32_t>(std::random_device()());
}

} // namespace warren::SharedRandom
