#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace warren {

struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

// Found by any kind of text, without making a string of it.
template<class T> using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

} // namespace warren
