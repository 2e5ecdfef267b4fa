/*
 * Converts between vectors, angles, direction values and their short names. Vectors go through
 * ToDirection() or ToDirection8(), which use the counter-clockwise angle from east; the functions
 * of DirectionHelper start from an entity's clockwise rotation from north instead. Many results
 * come from tables indexed by the enumeration value or from arithmetic on it, so the order of the
 * enumerators must not change.
 */
#include "core/Direction.h"

#include "core/FloatExtensions.h"

#include <algorithm>

namespace warren {

namespace DirectionExtensions {

namespace {

// Vectors with a smaller squared length have no direction. This is the largest float below 1e-10.
constexpr float ShortestSquared = 9.9999994e-11f;

bool IsTooShort(Vector2 v) {
    return v.x * v.x + v.y * v.y < ShortestSquared;
}

template<class Enumeration, size_t Count>
std::string_view NameOf(Enumeration value, const std::string_view (&names)[Count]) {
    // A negative value becomes a huge index here, so the single comparison below catches it too.
    const auto index = static_cast<size_t>(value);
    return index < Count ? names[index] : std::string_view();
}

} // namespace

// Because of rounding errors, some diagonals get an angle slightly above 45 degrees, which changes their direction.
// Replays depend on this, so don't replace the calculation by a comparison of x and y.
float ToDegrees(Vector2 v) {
    constexpr float DegreesPerRadian = 57.29578f;
    const float length = std::sqrt(v.x * v.x + v.y * v.y);
    if (length < 1e-15f)
        return 0;

    // Rounding can push the quotient slightly past 1, where the arc cosine is undefined.
    const float cosine = std::clamp(v.x / length, -1.0f, 1.0f);
    const float angle = static_cast<float>(StableMath::Acos(cosine)) * DegreesPerRadian;
    // The arc cosine only covers 0 to 180, so the sign of y selects the lower half: (0, -1) gives
    // 90 and becomes 270.
    return ClampRotation(v.y < 0 ? 360 - angle : angle);
}

Direction ToDirection(Vector2 v) {
    // Must come before the fast path, which would turn a zero vector into West.
    if (IsTooShort(v))
        return Direction::None;

    // Fast path, since most movement is along an axis.
    if (v.y == 0)
        return v.x > 0 ? Direction::East : Direction::West;
    if (v.x == 0)
        return v.y > 0 ? Direction::North : Direction::South;

    // Only vectors close to a diagonal need the exact angle.
    constexpr float MinRatio = 1.01f;
    const float x = std::abs(v.x);
    const float y = std::abs(v.y);
    // At this ratio the angle is about 44.7 degrees, far enough from 45 that rounding can't change
    // the result. (1.02, 1) is decided here, (1.005, 1) by its angle.
    if (x > y * MinRatio)
        return v.x > 0 ? Direction::East : Direction::West;
    if (y > x * MinRatio)
        return v.y > 0 ? Direction::North : Direction::South;

    const float angle = ToDegrees(v);
    // Each limit belongs to the next direction clockwise: 45 is East, 135 North, 225 West and 315
    // South.
    if (angle <= 45 || angle > 315)
        return Direction::East;
    if (angle <= 135)
        return Direction::North;
    return angle <= 225 ? Direction::West : Direction::South;
}

Direction8 ToDirection8(Vector2 v) {
    if (IsTooShort(v))
        return Direction8::None;

    constexpr Direction8 CounterClockwise[] = {
        Direction8::East,      Direction8::NorthEast, Direction8::North,     Direction8::NorthWest, Direction8::West,
        Direction8::SouthWest, Direction8::South,     Direction8::SouthEast, Direction8::East,
    };
    const float angle = ToDegrees(v);
    int sector = 0;
    // Ends at 8 at the latest, since the angle is below 360. 350 degrees exceeds 337.5 and reaches
    // 8, which is why East is in the table twice.
    while (angle > 22.5f + 45.0f * static_cast<float>(sector))
        ++sector;
    return CounterClockwise[sector];
}

std::span<const Direction> ToDirections(Direction8 direction) {
    // Indexed by the value of Direction8. Where the second side is left out, it is zero, which is
    // None. The table is static because the returned span points into it.
    static constexpr Direction Sides[][2] = {
        {Direction::None},
        {Direction::North},
        {Direction::North, Direction::East},
        {Direction::East},
        {Direction::East, Direction::South},
        {Direction::South},
        {Direction::South, Direction::West},
        {Direction::West},
        {Direction::North, Direction::West},
    };
    const auto index = static_cast<size_t>(direction);
    if (index >= std::size(Sides))
        return {};
    // None itself yields one element, Direction::None, not an empty span.
    return std::span(Sides[index]).first(Sides[index][1] == Direction::None ? 1 : 2);
}

std::string_view ToStringLower(Direction direction) {
    return NameOf(direction, {"center", "north", "east", "south", "west"});
}

std::string_view ToChar(Direction direction) {
    return NameOf(direction, {"c", "n", "e", "s", "w"});
}

std::string_view ToChars(Direction8 direction) {
    return NameOf(direction, {"c", "n", "ne", "e", "es", "s", "sw", "w", "nw"});
}

std::string_view ToChars(Direction16 direction) {
    return NameOf(direction,
                  {"c", "e", "es", "esw", "ew", "n", "ne", "nes", "nesw", "new", "ns", "nsw", "nw", "s", "sw", "w"});
}

// A swapped result points to a literal, but an unchanged one still points to the caller's
// characters and lives only as long as they do.
std::string_view MirrorXDirectionString(std::string_view letters) {
    constexpr std::string_view Pairs[][2] = {{"e", "w"}, {"ne", "nw"}, {"es", "sw"}, {"nes", "nsw"}};
    for (const auto& [east, west] : Pairs) {
        if (letters == east)
            return west;
        if (letters == west)
            return east;
    }
    return letters;
}

} // namespace DirectionExtensions

namespace DirectionHelper {

Direction DirectionFromRotation(float degrees) {
    // 350 degrees rounds to 4 quarters; the remainder below brings that back to 0, which is North.
    const int quarters = FloatExtensions::RoundToInt(DirectionExtensions::ClampRotation(degrees) / 90);
    return static_cast<Direction>(quarters % 4 + 1);
}

Direction8 Direction8FromRotation(float degrees) {
    // The clamped rotation is below 360, so the result is 1 to 8 and never None: 350 gives 7 + 1,
    // NorthWest.
    return static_cast<Direction8>(1 + StableMath::ToInt(DirectionExtensions::ClampRotation(degrees) / 45));
}

} // namespace DirectionHelper

} // namespace warren
