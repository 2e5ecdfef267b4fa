#pragma once

#include "backend/JsonMerge.h"
#include "backend/RequestResult.h"

#include <stdexcept>
#include <string>
#include <utility>

namespace warren {

// Returns a function that applies a partial response to a copy of the record. Use it for calls whose response contains
// only the members that the backend has set.
template<class T> StringToObject<T> MergeResponseInto(const T& record) {
    return [record](const std::string& response) {
        Result<T> merged = MergeWithJson(record, response);
        if (!merged)
            throw std::runtime_error(merged.Error());
        return std::move(*merged);
    };
}

} // namespace warren
