#pragma once

#include "engine/EnumNames.h"
#include "engine/Vector.h"

#include <array>
#include <cmath>
#include <cstdint>
#include <span>
#include <string_view>

namespace warren {

// The values of Direction, Direction8 and Direction16 are stored in levels and replays.
enum class Direction : int32_t { None, North, East, South, West };

inline constexpr EnumName DirectionNames[] = {{"None", 0}, {"North", 1}, {"East", 2}, {"South", 3}, {"West", 4}};
template<> inline constexpr std::span<const EnumName> NamesOf<Direction> = DirectionNames;

enum class Direction8 : int32_t { None, North, NorthEast, East, SouthEast, South, SouthWest, West, NorthWest };

// Any combination of the four sides, from none to all.
enum class Direction16 : int32_t {
    None,
    East,
    EastSouth,
    EastSouthWest,
    EastWest,
    North,
    NorthEast,
    NorthEastSouth,
    NorthEastSouthWest,
    NorthEastWest,
    NorthSouth,
    NorthSouthWest,
    NorthWest,
    South,
    SouthWest,
    West,
};

// There are two conventions for angles:
// - the rotation of an entity in a level: North is 0, East is 90, clockwise;
// - the angle of a vector: East is 0, North is 90, counter-clockwise.
//
// For an invalid enumeration value, functions return None, a zero vector or an empty string.
namespace DirectionExtensions {

// The x and y of a diagonal direction. Rounded on purpose: the game was balanced with this value.
inline constexpr float Sqrt2Over2 = 0.7071f;

constexpr Vector2 ToVector2(Direction direction) {
    switch (direction) {
    case Direction::North:
        return {0, 1};
    case Direction::East:
        return {1, 0};
    case Direction::South:
        return {0, -1};
    case Direction::West:
        return {-1, 0};
    default:
        return {0, 0};
    }
}

constexpr Vector2 ToVector2(Direction8 direction) {
    constexpr float Diagonal = Sqrt2Over2;
    switch (direction) {
    case Direction8::North:
        return {0, 1};
    case Direction8::NorthEast:
        return {Diagonal, Diagonal};
    case Direction8::East:
        return {1, 0};
    case Direction8::SouthEast:
        return {Diagonal, -Diagonal};
    case Direction8::South:
        return {0, -1};
    case Direction8::SouthWest:
        return {-Diagonal, -Diagonal};
    case Direction8::West:
        return {-1, 0};
    case Direction8::NorthWest:
        return {-Diagonal, Diagonal};
    default:
        return {0, 0};
    }
}

// The rotation of an entity that faces in this direction.
constexpr float ToDegrees(Direction direction) {
    return static_cast<float>((static_cast<int>(direction) - 1) * 90);
}

constexpr float ToDegrees(Direction8 direction) {
    return static_cast<float>((static_cast<int>(direction) - 1) * 45);
}

// The vector's angle, from 0 to below 360. Returns 0 for a zero vector.
float ToDegrees(Vector2 v);

constexpr Direction Opposite(Direction direction) {
    switch (direction) {
    case Direction::North:
        return Direction::South;
    case Direction::East:
        return Direction::West;
    case Direction::South:
        return Direction::North;
    case Direction::West:
        return Direction::East;
    default:
        return Direction::None;
    }
}

constexpr Direction8 Opposite(Direction8 direction) {
    const int value = static_cast<int>(direction);
    return value < 1 || value > 8 ? Direction8::None : static_cast<Direction8>((value + 3) % 8 + 1);
}

// Turns by 90 degrees. Clockwise, None becomes North; counter-clockwise, None isn't allowed.
constexpr Direction Rotate(Direction direction, bool isClockwise) {
    return static_cast<Direction>((static_cast<int>(direction) + (isClockwise ? 0 : 2)) % 4 + 1);
}

// Turns by 45 degrees.
constexpr Direction8 Rotate(Direction8 direction, bool isClockwise) {
    return static_cast<Direction8>((static_cast<int>(direction) + (isClockwise ? 0 : 6)) % 8 + 1);
}

// Normalises a rotation to the range from 0 to below 360.
inline float ClampRotation(float degrees) {
    if (degrees >= 0 && degrees < 360)
        return degrees;

    const float rest = std::fmod(degrees, 360.0f);
    const float clamped = rest < 0 ? rest + 360 : rest;
    // If `rest` is a tiny negative number, rounding makes `clamped` 360.
    return clamped < 360 ? clamped : 0;
}

// The direction closest to the vector's angle; None if the vector is too short. If the angle lies exactly between two
// directions, the next one clockwise counts: north-east gives East, and south-east gives South.
Direction ToDirection(Vector2 v);
Direction8 ToDirection8(Vector2 v);

inline Direction DirectionTowards(Vector2 from, Vector2 to) {
    return ToDirection(to - from);
}

inline Direction8 Direction8Towards(Vector2 from, Vector2 to) {
    return ToDirection8(to - from);
}

// The one or two sides that a direction consists of, in the order north, east, south, west.
std::span<const Direction> ToDirections(Direction8 direction);

// Returns "north", "east", "south", "west", or "center" for None.
std::string_view ToStringLower(Direction direction);

// The initials of the sides in the order n, e, s, w: "es" for south-east, or "c" for None. Tile sprites are named like
// this.
std::string_view ToChar(Direction direction);
std::string_view ToChars(Direction8 direction);
std::string_view ToChars(Direction16 direction);

// Swaps east and west in "e", "ne", "es", "nes" and their mirror images. Returns other strings unchanged.
std::string_view MirrorXDirectionString(std::string_view letters);

} // namespace DirectionExtensions

namespace DirectionString {

inline constexpr std::array<std::string_view, 5> All = {"north", "east", "south", "west", "center"};

} // namespace DirectionString

namespace DirectionChar {

inline constexpr std::array<std::string_view, 5> All = {"n", "e", "s", "w", "c"};

} // namespace DirectionChar

// Lists of directions. The simulation depends on their order.
namespace DirectionHelper {

constexpr std::array<Direction, 5> FullEnumerator() {
    return {Direction::None, Direction::North, Direction::East, Direction::South, Direction::West};
}

constexpr std::array<Direction, 4> Enumerator(Direction start = Direction::North, bool isClockwise = true) {
    std::array<Direction, 4> directions = {start};
    for (size_t i = 1; i < directions.size(); ++i)
        directions[i] = DirectionExtensions::Rotate(directions[i - 1], isClockwise);
    return directions;
}

constexpr std::array<Direction8, 8> Enumerator8(Direction8 start = Direction8::North, bool isClockwise = true) {
    std::array<Direction8, 8> directions = {start};
    for (size_t i = 1; i < directions.size(); ++i)
        directions[i] = DirectionExtensions::Rotate(directions[i - 1], isClockwise);
    return directions;
}

constexpr std::array<Direction8, 4> Enumerator8Cardinal() {
    return {Direction8::North, Direction8::East, Direction8::South, Direction8::West};
}

constexpr std::array<Direction8, 4> Enumerator8NonCardinal() {
    return {Direction8::NorthEast, Direction8::SouthEast, Direction8::SouthWest, Direction8::NorthWest};
}

// The direction closest to this rotation. A rotation halfway between two directions gives North or South.
Direction DirectionFromRotation(float degrees);

// Unlike DirectionFromRotation, rounds down to a multiple of 45 degrees: 44.9 is still North.
Direction8 Direction8FromRotation(float degrees);

} // namespace DirectionHelper

} // namespace warren
