#pragma once

#include "engine/OrderedMap.h"
#include "engine/Record.h"

namespace warren {

// For calls that are sent only the members that changed: reads them over the record. Lists and maps are replaced. The
// client may have sent any member, so the call puts back those that are not his to change.
void ReadChanges(const JsonText& changes, const RecordFields& fields, void* record);

template<class T> void ReadChanges(const JsonText& changes, T& record) {
    ReadChanges(changes, RecordOf<T>(), &record);
}

} // namespace warren
