#pragma once

#include "engine/RecordJson.h"
#include "server/Database.h"

#include <string>
#include <utility>

namespace warren {

// A record that we have written into the database ourselves: when it can't be read, something has happened to the file.
template<class T> T FromStored(const std::string& json) {
    Result<T> record = FromJson<T>(json, NoJsonLimits);
    if (!record)
        throw DatabaseError("a stored record can't be read: " + record.Error());
    return std::move(*record);
}

} // namespace warren
