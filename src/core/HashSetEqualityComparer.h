#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>

namespace warren {

// Compares sets by their elements, so that a set can be the key of an unordered map:
//
//     std::unordered_map<Set, Value, HashSetEqualityComparer<Set>, HashSetEqualityComparer<Set>>
template<class Set> struct HashSetEqualityComparer {
    static bool Equals(const Set* set1, const Set* set2) {
        if (set1 == set2)
            return true;
        return set1 && set2 && set1->size() == set2->size() &&
               std::ranges::all_of(*set1, [set2](const auto& member) { return set2->contains(member); });
    }

    // The set's hash, which doesn't depend on the order of the elements; 0 for null.
    static int32_t GetHashCode(const Set* set) {
        if (!set)
            return 0;
        uint32_t hash = 13;
        for (const auto& member : *set)
            hash += static_cast<uint32_t>(std::hash<typename Set::value_type>()(member));
        return static_cast<int32_t>(hash);
    }

    bool operator()(const Set& set1, const Set& set2) const { return Equals(&set1, &set2); }
    size_t operator()(const Set& set) const { return static_cast<size_t>(GetHashCode(&set)); }
};

} // namespace warren
