#pragma once

#include "core/TypeName.h"
#include "engine/Record.h"
#include "engine/Result.h"

#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>

namespace warren {

// Converts records to the published binary format [MS-NRBF] and back. Writes all fields, even empty ones.
namespace Serializer {

std::string Write(std::string_view className, const RecordFields& fields, const void* record);
std::optional<Failure> Read(std::string_view bytes, std::string_view className, const RecordFields& fields,
                            void* record);

template<class T> std::string SerializeToBytes(const T& record) {
    return Write(TypeName(typeid(T)), RecordOf<T>(), &record);
}

// Fails if the stream is damaged or contains a record of another class.
template<class T> Result<T> Deserialize(std::string_view bytes) {
    T record{};
    if (auto failure = Read(bytes, TypeName(typeid(T)), RecordOf<T>(), &record))
        return std::move(*failure);
    return record;
}

} // namespace Serializer

} // namespace warren
