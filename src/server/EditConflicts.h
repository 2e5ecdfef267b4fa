#pragma once

#include "backend/ContentHash.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

// Optimistic locking. A client names in `If-Match` the versions that it knows. If the stored version isn't among them,
// the call fails and returns the stored version. The client can then decide to overwrite it.
namespace warren::EditConflicts {

// Throws a refusal unless the client knows the stored version. `news` is the stored version, as a JSON key
// and its value. It becomes part of the refusal.
void CheckIsKnown(const Call& call, int32_t storedHash, std::string_view term,
                  std::pair<std::string_view, std::string> news);

// Call this before `changed` replaces `stored`. Throws a refusal if the client doesn't know the stored version.
template<class T> void Check(const Call& call, const T& stored, const T& changed) {
    const int32_t hash = ContentHash(stored);
    if (ContentHash(changed) != hash)
        CheckIsKnown(call, hash, "Errors/CHANGED_MEANWHILE", {"stored", ToJson(stored)});
}

} // namespace warren::EditConflicts
