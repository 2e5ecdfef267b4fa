#pragma once

#include "engine/RecordJson.h"
#include "engine/Resources.h"

#include <stdexcept>
#include <string>
#include <string_view>

namespace warren {

// The record in `content/config/NAME.json`. These files are part of the program, so a missing one throws.
template<class T> T ReadConfigResource(std::string_view name) {
    const std::string file = "config/" + std::string(name) + ".json";
    std::string json;
    if (const std::error_code error = Resources::Read(file, json))
        throw std::runtime_error(file + ": " + error.message());
    Result<T> record = FromJson<T>(json);
    if (!record)
        throw std::runtime_error(file + ": " + record.Error());
    return std::move(*record);
}

} // namespace warren
