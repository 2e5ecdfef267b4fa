#pragma once

#include "backend/JsonMerge.h"
#include "backend/RequestResult.h"

#include <stdexcept>
#include <string>
#include <utility>

namespace warren {

// For responses that contain only what the backend has changed: returns a copy of the record with these changes.
template<class T> StringToObject<T> MergeResponseInto(const T& record) {
    return [record](const std::string& response) {
        Result<T> merged = MergeWithJson(record, response);
        if (!merged)
            throw std::runtime_error(merged.Error());
        return std::move(*merged);
    };
}

} // namespace warren
