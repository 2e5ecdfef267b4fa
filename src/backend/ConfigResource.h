#pragma once

#include "engine/RecordJson.h"
#include "engine/Resources.h"

#include <stdexcept>
#include <string>
#include <string_view>

namespace warren {

// Reads the record in `content/config/NAME.json`. Throws if the file is missing, because it is part of the program.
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
