#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

namespace warren {

// Hashes strings with a random seed, which differs in each run. Otherwise untrusted strings could be chosen to collide,
// which would make look-ups very slow.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const;
};

// Hash tables with string keys. Look-ups accept any string type without creating a std::string. The order of entries is
// random and differs in each run.
template<class T> using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;
using TextSet = std::unordered_set<std::string, TextHash, std::equal_to<>>;

} // namespace warren
