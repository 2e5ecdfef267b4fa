#pragma once

#include "engine/Record.h"

#include <cstdint>

// Access to the fields of any record through its description, for code that reads and writes JSON.
namespace warren::RecordJson {

using Kind = ValueType::Kind;

inline const void* Member(const Field& field, const void* record) {
    return static_cast<const char*>(record) + field.offset;
}
inline void* Member(const Field& field, void* record) {
    return static_cast<char*>(record) + field.offset;
}

template<class T> const T& As(const void* value) {
    return *static_cast<const T*>(value);
}
template<class T> T& As(void* value) {
    return *static_cast<T*>(value);
}

// Reads an integer of any size and sign as 64 bits.
inline int64_t LoadInteger(const ValueType& type, const void* value) {
    switch (type.integerSize) {
    case 1:
        return type.isSigned ? As<int8_t>(value) : As<uint8_t>(value);
    case 2:
        return type.isSigned ? As<int16_t>(value) : As<uint16_t>(value);
    case 4:
        return type.isSigned ? As<int32_t>(value) : static_cast<int64_t>(As<uint32_t>(value));
    default:
        return As<int64_t>(value);
    }
}

} // namespace warren::RecordJson
