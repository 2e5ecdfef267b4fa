#include "engine/Reproducible.h"

#include "engine/Utf16.h"

#include <bit>
#include <cmath>

namespace warren {

int32_t StringHash(std::string_view text) {
    uint32_t hash = 2166136261u;
    const auto add = [&hash](char16_t unit) { hash = (hash ^ unit) * 16777619u; };

    // Fast path for ASCII, where each byte is one UTF-16 unit. Ids and names are plain ASCII.
    size_t i = 0;
    for (; i < text.size() && static_cast<signed char>(text[i]) > 0; ++i)
        add(static_cast<char16_t>(text[i]));
    for (const char16_t unit : ToUtf16(text.substr(i))) {
        if (unit == 0)
            break;
        add(unit);
    }
    return static_cast<int32_t>(hash);
}

int32_t FloatHash(float value) {
    if (value == 0)
        return 0;
    if (std::isnan(value))
        return 0x7F800000;
    return std::bit_cast<int32_t>(value);
}

namespace {

constexpr uint64_t Multiplier = 6364136223846793005u;
constexpr uint64_t Increment = 1442695040888963407u;

} // namespace

Random::Random(int32_t seed) {
    Next();
    _state += static_cast<uint32_t>(seed);
    Next();
}

uint32_t Random::Next() {
    const uint64_t old = _state;
    _state = old * Multiplier + Increment;
    return std::rotr(static_cast<uint32_t>((old >> 18 ^ old) >> 27), static_cast<int>(old >> 59));
}

int32_t Random::Next(int32_t bound) {
    if (bound < 1)
        return 0;

    // Skips random numbers below a threshold. Otherwise small results would be more likely.
    const auto range = static_cast<uint32_t>(bound);
    const uint32_t threshold = (0u - range) % range;
    uint32_t draw = Next();
    while (draw < threshold)
        draw = Next();
    return static_cast<int32_t>(draw % range);
}

} // namespace warren
