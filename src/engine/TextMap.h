#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

namespace warren {

// Another one in each run of the program. Texts come from strangers, too, who could make thousands of theirs fall into
// one place of a table otherwise, where each has to be compared with all.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const;
};

// Found by any kind of text, without making a string of it. What is in them comes in no order, not even twice in the
// same.
template<class T> using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;
using TextSet = std::unordered_set<std::string, TextHash, std::equal_to<>>;

} // namespace warren
