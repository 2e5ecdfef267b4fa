#pragma once

#include "engine/Files.h"
#include "engine/RecordJson.h"

#include <filesystem>
#include <string>
#include <utility>

namespace warren {

// Reads a record from a JSON file. The error message names the file.
template<class T> Result<T> ReadRecord(const std::filesystem::path& file) {
    std::string json;
    if (const std::error_code error = Files::Read(file, json))
        return Failure{file.string() + ": " + error.message()};
    Result<T> record = FromJson<T>(json);
    return record ? std::move(record) : Failure{file.string() + ": " + record.Error()};
}

} // namespace warren
