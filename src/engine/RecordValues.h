#pragma once

#include "engine/Record.h"

#include <cstdint>

// Access to the members that a description names, for code that reads and writes records of any class.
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

// Integers of every size and sign go through 64 bits.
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
