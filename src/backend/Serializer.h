#pragma once

#include "core/TypeName.h"
#include "engine/Record.h"
#include "engine/Result.h"

#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>

namespace warren {

// Described records as binary streams of the published format [MS-NRBF]. All fields are written, absent ones too.
namespace Serializer {

std::string Write(std::string_view className, const RecordFields& fields, const void* record);
std::optional<Failure> Read(std::string_view bytes, std::string_view className, const RecordFields& fields,
                            void* record);

template<class T> std::string SerializeToBytes(const T& record) {
    return Write(TypeName(typeid(T)), RecordOf<T>(), &record);
}

// Fails for a damaged stream and for a record of another class.
template<class T> Result<T> Deserialize(std::string_view bytes) {
    T record{};
    if (auto failure = Read(bytes, TypeName(typeid(T)), RecordOf<T>(), &record))
        return std::move(*failure);
    return record;
}

} // namespace Serializer

} // namespace warren
