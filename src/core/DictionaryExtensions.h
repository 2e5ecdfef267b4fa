#pragma once

namespace warren::DictionaryExtensions {

// The value for this key, or a default value if the key is missing. Unlike operator[], this doesn't insert it.
template<class Map> typename Map::mapped_type SafeGetValue(const Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

} // namespace warren::DictionaryExtensions
