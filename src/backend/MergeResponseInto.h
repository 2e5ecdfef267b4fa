#pragma once

#include "backend/JsonMerge.h"
#include "backend/RequestResult.h"

#include <stdexcept>
#include <string>
#include <utility>

namespace warren {

// For answers that only say what the backend has made of a record: they become a new one.
template<class T> StringToObject<T> MergeResponseInto(const T& record) {
    return [record](const std::string& response) {
        Result<T> merged = MergeWithJson(record, response);
        if (!merged)
            throw std::runtime_error(merged.Error());
        return std::move(*merged);
    };
}

} // namespace warren
