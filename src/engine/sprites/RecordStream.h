/*
 * Names the byte values that tell records, class members and primitive types apart in a stream,
 * and the classes that are stored in it.
 */
#pragma once

#include <cstdint>
#include <string_view>

// The records of the published format [MS-NRBF], as far as flip-books use them.
namespace warren::RecordStream {

// The gaps are record types of the format without a name here, so a byte that was read may match
// no enumerator.
enum class RecordType : uint8_t {
    Header = 0,
    ClassWithId = 1, // of a class that was described before
    SystemClass = 4,
    Class = 5,
    String = 6,
    Array = 7,
    MemberReference = 9,
    Null = 10,
    End = 11,
    Library = 12,
    NullMultiple256 = 13,
    NullMultiple = 14,
    StringArray = 17,
};

// The stored values follow from the order, from Primitive = 0 to StringArray = 6, so entries must
// not be moved.
enum class MemberType : uint8_t { Primitive, String, Object, SystemClass, Class, ObjectArray, StringArray };

enum class PrimitiveType : uint8_t { Int32 = 8, Single = 11 };

inline constexpr std::string_view ConfigClass = "DAReru.Utility.SpriteAnimation.SpriteAnimationConfig";
inline constexpr std::string_view LayerClass = "DAReru.Utility.SpriteAnimation.SpriteAnimationLayer";
inline constexpr std::string_view AnimationClass = "DAReru.Utility.SpriteAnimation.SpriteAnimation";
inline constexpr std::string_view VectorClass = "Pellmont.SerializableVector2";
inline constexpr std::string_view DictionaryClass = "System.Collections.Generic.Dictionary`2";
inline constexpr std::string_view KeyValuePairClass = "System.Collections.Generic.KeyValuePair`2";

} // namespace warren::RecordStream
