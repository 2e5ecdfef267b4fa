#pragma once

#include "core/SharedRandom.h"
#include "engine/Reproducible.h"

#include <algorithm>
#include <cassert>
#include <concepts>
#include <functional>
#include <ranges>
#include <span>
#include <utility>
#include <vector>

// Helpers for vectors, arrays and spans. Indexes are ints, and -1 means none. If there is no element to return,
// functions return the type's default: null for pointers, 0 for numbers.
namespace warren::ListExtensions {

template<class List> using ItemOf = std::ranges::range_value_t<List>;

template<class List> int Count(const List& list) {
    return static_cast<int>(std::ranges::size(list));
}

template<class List> int LastIndex(const List& list) {
    return Count(list) - 1;
}

template<class List> bool IsValidIndex(const List& list, int index) {
    return index >= 0 && index < Count(list);
}

template<class List> ItemOf<List> SafeGetItemAtIndex(const List& list, int index) {
    assert(index >= 0);
    return index < Count(list) ? list[index] : ItemOf<List>();
}

template<class List> ItemOf<List> First(const List& list) {
    return SafeGetItemAtIndex(list, 0);
}

template<class List> int FirstIndex(const List& list) {
    return Count(list) > 0 ? 0 : -1;
}

template<class List> ItemOf<List> Last(const List& list) {
    return list.empty() ? ItemOf<List>() : list.back();
}

// Removes the last element and returns it. The list must not be empty.
template<class List> ItemOf<List> Pop(List& list) {
    ItemOf<List> last = std::move(list.back());
    list.pop_back();
    return last;
}

template<class List> int IndexOf(const List& list, const ItemOf<List>& element) {
    const auto found = std::ranges::find(list, element);
    return found == std::ranges::end(list) ? -1 : static_cast<int>(found - std::ranges::begin(list));
}

// Removes the last element that equals `element`. Searches from the end, because recently added elements are often
// removed first.
template<class List> bool EraseLast(List& list, const ItemOf<List>& element) {
    const auto found = std::find(list.rbegin(), list.rend(), element);
    if (found == list.rend())
        return false;
    list.erase(std::next(found).base());
    return true;
}

// Moves an element to another index. The elements in between shift by one.
template<class List> void MoveItem(List& list, int from, int to) {
    const auto begin = std::ranges::begin(list);
    if (from < to)
        std::rotate(begin + from, begin + from + 1, begin + to + 1);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
}

// Without `loop`, the result can be one past the last index.
template<class List> int IndexAfter(const List& list, int index, bool loop) {
    if (index < 0 || (loop && index >= LastIndex(list)))
        return 0;
    return index + 1;
}

// Without `loop`, the result can be -1.
template<class List> int IndexBefore(const List& list, int index, bool loop) {
    if (index < 0)
        return 0;
    return index == 0 && loop ? LastIndex(list) : index - 1;
}

// The index after the first occurrence of `element`. Returns 0 if it isn't in the list. IndexBefore works the same way.
template<class List>
    requires(!std::integral<ItemOf<List>>)
int IndexAfter(const List& list, const ItemOf<List>& element, bool loop) {
    return IndexAfter(list, IndexOf(list, element), loop);
}

template<class List>
    requires(!std::integral<ItemOf<List>>)
int IndexBefore(const List& list, const ItemOf<List>& element, bool loop) {
    return IndexBefore(list, IndexOf(list, element), loop);
}

// Returns the first element if `element` isn't in the list.
template<class List> ItemOf<List> ElementAfter(const List& list, const ItemOf<List>& element, bool loop) {
    return SafeGetItemAtIndex(list, IndexAfter(list, IndexOf(list, element), loop));
}

// Up to `length` elements from `index` on; fewer if the list ends before.
template<class List> auto Slice(List& list, int index, int length) {
    return std::span(list).subspan(index, std::min(Count(list) - index, length));
}

// Splits the list into parts of this size. The last one may be smaller. A size of 0 returns the whole list as one part.
template<class List> auto IterateChunks(List& list, int chunkSize) {
    std::vector<decltype(std::span(list))> chunks;
    if (chunkSize == 0)
        chunks.emplace_back(list);
    for (int i = 0; chunkSize > 0 && i < Count(list); i += chunkSize)
        chunks.push_back(Slice(list, i, chunkSize));
    return chunks;
}

// If there is only one element, returns it without using the random generator.
template<class List> ItemOf<List> RandomObject(const List& list, Random& random = SharedRandom::Generator()) {
    return Count(list) > 1 ? list[random.Next(Count(list))] : First(list);
}

// A random index. Its probability is proportional to its weight. Returns 0 if all weights are 0.
inline int SelectWeightIndex(std::span<const int> weights, Random& random = SharedRandom::Generator()) {
    int total = 0;
    for (const int weight : weights)
        total += weight;

    int rest = random.Next(total);
    for (int i = 0; i < Count(weights); ++i) {
        if (rest < weights[i])
            return i;
        rest -= weights[i];
    }
    return 0;
}

inline int SelectWeight(std::span<const int> weights, Random& random = SharedRandom::Generator()) {
    return weights[SelectWeightIndex(weights, random)];
}

// Sets bit i for each index i. There are only 32 bits, so index 32 sets bit 0 again.
inline int32_t ToIndexBitMask(std::span<const int> indexes) {
    uint32_t mask = 0;
    for (const int index : indexes)
        mask |= 1u << (static_cast<uint32_t>(index) % 32);
    return static_cast<int32_t>(mask);
}

// The list's hash, which depends on the order of the elements; 0 for an empty list. `hashOf` may be a member function:
// GetSequenceHashCode(tiles, &Tile::GetHashCode).
template<class List, class HashOf = std::identity>
int32_t GetSequenceHashCode(const List& list, const HashOf& hashOf = {}) {
    SequenceHash hash;
    for (const auto& element : list)
        hash.Add(std::invoke(hashOf, element));
    return hash.Value();
}

} // namespace warren::ListExtensions
