#pragma once

#include "backend/ContentHash.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

// Two may change the same thing at once. Whoever names the contents that he knows of doesn't replace what was saved
// elsewhere meanwhile: he hears what that is, and from then on he can mean it.
namespace warren::EditConflicts {

// Throws a refusal unless he knows of those that are stored. It has `news`, by a name.
void CheckIsKnown(const Call& call, int32_t storedHash, std::string_view term,
                  std::pair<std::string_view, std::string> news);

// Before a record, a name or an order takes the place of what is stored.
template<class T> void Check(const Call& call, const T& stored, const T& changed) {
    const int32_t hash = ContentHash(stored);
    if (ContentHash(changed) != hash)
        CheckIsKnown(call, hash, "Errors/CHANGED_MEANWHILE", {"stored", ToJson(stored)});
}

} // namespace warren::EditConflicts
