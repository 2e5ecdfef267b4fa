#pragma once

#include "engine/RecordJson.h"

#include <stdexcept>
#include <string>
#include <utility>

namespace warren {

// A record that we have written into the database ourselves.
template<class T> T FromStored(const std::string& json) {
    Result<T> record = FromJson<T>(json, NoJsonLimits);
    if (!record)
        throw std::runtime_error("a stored record can't be read: " + record.Error());
    return std::move(*record);
}

} // namespace warren
