/*
 * Holds the class names that reading compares and writing stores, so both sides agree. Files with
 * a changed name could no longer be read.
 */
#pragma once

#include <string_view>

// Class names that are stored in sprite animation files.
namespace warren::RecordStream {

inline constexpr std::string_view ConfigClass = "DAReru.Utility.SpriteAnimation.SpriteAnimationConfig";
inline constexpr std::string_view LayerClass = "DAReru.Utility.SpriteAnimation.SpriteAnimationLayer";
inline constexpr std::string_view AnimationClass = "DAReru.Utility.SpriteAnimation.SpriteAnimation";
inline constexpr std::string_view VectorClass = "Pellmont.SerializableVector2";
// Generic names end before their type arguments, which writing appends and reading cuts off.
inline constexpr std::string_view DictionaryClass = "System.Collections.Generic.Dictionary`2";
inline constexpr std::string_view KeyValuePairClass = "System.Collections.Generic.KeyValuePair`2";

} // namespace warren::RecordStream
