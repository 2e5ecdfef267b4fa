#pragma once

#include "backend/JsonMerge.h"
#include "backend/WebRequest.h"
#include "engine/Reproducible.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace warren {

// Optimistic locking: the hashes of the contents that a change may replace. If the backend has other contents by then,
// because they were changed elsewhere, it refuses the change and returns the current ones in `info`. Without any hash
// the change always replaces what is there.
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
