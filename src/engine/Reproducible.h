#pragma once

#include <cstdint>
#include <string_view>

// Everything here affects stored levels and replays, so results must be the same on every machine, in every build and
// in every later version. Tests check the values: any change breaks the players' levels and replays.
namespace warren {

inline constexpr std::string_view AlphaNumerics = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

// FNV-1a over the UTF-16 units of a UTF-8 string. Stops at the first unit that is 0.
int32_t StringHash(std::string_view text);

// Returns the value's bits as its hash. 0 and -0 both give 0, and NaN gives the same hash as infinity.
int32_t FloatHash(float value);

// Combines the hashes of elements; their order matters. Without elements the result is 0.
class SequenceHash {
public:
    void Add(int32_t elementHash) {
        _hash = (_isEmpty ? Seed : _hash) * Factor + static_cast<uint32_t>(elementHash);
        _isEmpty = false;
    }
    int32_t Value() const { return static_cast<int32_t>(_hash); }

private:
    static constexpr uint32_t Seed = 17;
    static constexpr uint32_t Factor = 31;

    uint32_t _hash = 0;
    bool _isEmpty = true;
};

// The PCG32 (XSH-RR) generator: 64 bits of state, 32 bits per number.
class Random {
public:
    explicit Random(int32_t seed);

    uint32_t Next();

    // A uniformly distributed number from 0 to below `bound`. If `bound` is below 1, returns 0 and leaves the state
    // unchanged.
    int32_t Next(int32_t bound);

private:
    uint64_t _state = 0;
};

} // namespace warren
