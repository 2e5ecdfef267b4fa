#pragma once

#include "backend/JsonMerge.h"
#include "engine/OrderedMap.h"
#include "engine/Record.h"
#include "server/Refusal.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// Reads a JSON object that has only the changed members into a record. Lists and maps are replaced. A client may send
// any member, so the caller must restore those that the client may not change.
void ReadChanges(const JsonText& changes, const RecordFields& fields, void* record);

// Returns the JSON object with only the members in `names`.
std::string OnlyNamed(const JsonText& changes, const std::vector<std::string_view>& names);

template<class T> void ReadChanges(const JsonText& changes, T& record) {
    ReadChanges(changes, RecordOf<T>(), &record);
}

// Reads only the members that the record's description calls updatable, and ignores all others. Maps keep the entries
// that aren't sent.
template<class T> void ReadSettings(const JsonText& changes, T& record) {
    const JsonText settings{OnlyNamed(changes, RecordOf<T>().RemoteUpdatableProperties())};
    T alone; // checks the new values alone, because stored ones may exceed today's limits
    ReadChanges(settings, alone);
    Result<T> changed = MergeWithJson(record, settings.text);
    if (!changed)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    record = std::move(*changed);
}

} // namespace warren
