#pragma once

#include "backend/JsonMerge.h"
#include "backend/WebRequest.h"
#include "engine/Reproducible.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace warren {

// Optimistic locking: the hashes of the contents that a change may replace. If the stored content has another hash,
// because it was changed elsewhere, the backend refuses the change and returns the stored content in `info`. Without
// any hash the change always replaces the stored content.
using ContentHashes = std::vector<int32_t>;

// Hashes the part of a record that can be updated. Levels have a hash of their own.
template<class T> int32_t ContentHash(const T& record) {
    return StringHash(ToUpdateJson(record));
}
inline int32_t ContentHash(const std::string& name) {
    return StringHash(name);
}
inline int32_t ContentHash(const std::vector<std::string>& ids) {
    return StringHash(ToJson(ids));
}

inline std::string ToETag(int32_t contentHash) {
    return '"' + std::to_string(contentHash) + '"';
}

inline WebRequest InPlaceOf(const ContentHashes& replaced, WebRequest request) {
    std::string tags;
    for (const int32_t hash : replaced)
        tags += (tags.empty() ? "" : ", ") + ToETag(hash);
    if (!tags.empty())
        request.headers.Set("If-Match", tags);
    return request;
}

} // namespace warren
