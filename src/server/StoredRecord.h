#pragma once

#include "engine/RecordJson.h"
#include "server/Database.h"

#include <string>
#include <utility>

namespace warren {

// Parses a record that the server has stored itself. If that fails, the database is damaged.
template<class T> T FromStored(const std::string& json) {
    Result<T> record = FromJson<T>(json, NoJsonLimits);
    if (!record)
        throw DatabaseError("a stored record can't be read: " + record.Error());
    return std::move(*record);
}

} // namespace warren
