#pragma once

#include <cstdint>
#include <string_view>

// Everything here reaches stored levels and replays: it gives the same answer on every machine, in every build and
// in every later version. Tests pin the values; a change breaks every level and replay that players have made.
namespace warren {

inline constexpr std::string_view AlphaNumerics = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

// FNV-1a over the UTF-16 units of a UTF-8 text; it ends at the first unit that is 0.
int32_t StringHash(std::string_view text);

// The bits of the value; both zeros hash to 0, and every NaN like infinity.
int32_t FloatHash(float value);

// Order-dependent hash of element hashes; no elements hash to 0.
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

// PCG32 (XSH-RR): 64 bits of state, 32 bits a draw.
class Random {
public:
    explicit Random(int32_t seed);

    uint32_t Next();

    // Uniform in [0, bound); 0 for a bound below 1, without a draw.
    int32_t Next(int32_t bound);

private:
    uint64_t _state = 0;
};

} // namespace warren
