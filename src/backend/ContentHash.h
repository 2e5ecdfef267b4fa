#pragma once

#include "backend/JsonMerge.h"
#include "backend/WebRequest.h"
#include "engine/Reproducible.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace warren {

// Two may change the same thing at once. Whoever sends a change names the contents that he knows of; when the backend
// has others by then, saved by somebody else, it refuses, and says in `info` what they are. Who names none replaces
// whatever is there.
using ContentHashes = std::vector<int32_t>;

// Of what may be changed of a record, a name or an order. A level has a hash of its own.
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
