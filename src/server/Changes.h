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

// For calls that are sent only the members that changed: reads them over the record. Lists and maps are replaced. The
// client may have sent any member, so the call puts back those that are not his to change.
void ReadChanges(const JsonText& changes, const RecordFields& fields, void* record);

std::string OnlyNamed(const JsonText& changes, const std::vector<std::string_view>& names);

template<class T> void ReadChanges(const JsonText& changes, T& record) {
    ReadChanges(changes, RecordOf<T>(), &record);
}

// Only what the description calls updatable, whatever else was sent. A map keeps the entries that aren't named.
template<class T> void ReadSettings(const JsonText& changes, T& record) {
    const JsonText settings{OnlyNamed(changes, RecordOf<T>().RemoteUpdatableProperties())};
    T alone; // what was stored before may be longer
    ReadChanges(settings, alone);
    Result<T> changed = MergeWithJson(record, settings.text);
    if (!changed)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    record = std::move(*changed);
}

} // namespace warren
