#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// A map from strings that keeps the order in which keys were added, for maps whose order is stored, hashed or shown.
// Find() is a linear search, so it suits up to a few dozen entries.
template<class Value> class OrderedMap {
public:
    using Entry = std::pair<std::string, Value>;

    Value* Find(std::string_view key) {
        const auto entry = Position(_entries, key);
        return entry == _entries.end() ? nullptr : &entry->second;
    }
    const Value* Find(std::string_view key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    // Adds the key at the end if it is missing.
    Value& operator[](std::string_view key) {
        Value* value = Find(key);
        return value ? *value : Append(std::string(key));
    }

    // Adds an entry at the end. The map must not contain this key yet.
    Value& Append(std::string key) { return _entries.emplace_back(std::move(key), Value()).second; }

    void Remove(std::string_view key) {
        const auto entry = Position(_entries, key);
        if (entry != _entries.end())
            _entries.erase(entry);
    }

    void Clear() { _entries.clear(); }

    size_t Size() const { return _entries.size(); }
    bool IsEmpty() const { return _entries.empty(); }

    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

    friend bool operator==(const OrderedMap&, const OrderedMap&) = default;

private:
    static auto Position(std::vector<Entry>& entries, std::string_view key) {
        return std::find_if(entries.begin(), entries.end(), [key](const Entry& entry) { return entry.first == key; });
    }

    std::vector<Entry> _entries;
};

} // namespace warren
