#pragma once

#include <cstdint>

// The part of the published binary format [MS-NRBF] that the game uses.
namespace warren::RecordStream {

enum class RecordType : uint8_t {
    Header = 0,
    ClassWithId = 1, // an object of a class that was described before
    SystemClass = 4,
    Class = 5,
    String = 6,
    Array = 7,
    TypedPrimitive = 8,
    MemberReference = 9,
    Null = 10,
    End = 11,
    Library = 12,
    NullMultiple256 = 13,
    NullMultiple = 14,
    ObjectArray = 16,
    StringArray = 17,
};

enum class MemberType : uint8_t { Primitive, String, Object, SystemClass, Class, ObjectArray, StringArray };

enum class PrimitiveType : uint8_t { Boolean = 1, Double = 6, Int32 = 8, Int64 = 9, Single = 11 };

} // namespace warren::RecordStream
