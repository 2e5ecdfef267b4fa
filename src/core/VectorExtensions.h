#pragma once

#include "core/FloatExtensions.h"
#include "engine/Vector.h"

#include <optional>
#include <string>

// Applies the functions of FloatExtensions to each component of a Vector2 or Vector3.
namespace warren::VectorExtensions {

template<class Function> constexpr Vector2 Each(Vector2 v, const Function& function) {
    return {function(v.x), function(v.y)};
}

template<class Function> constexpr Vector3 Each(Vector3 v, const Function& function) {
    return {function(v.x), function(v.y), function(v.z)};
}

// The vector with the given components replaced.
constexpr Vector2 With(Vector2 v, std::optional<float> x, std::optional<float> y) {
    return {x.value_or(v.x), y.value_or(v.y)};
}

constexpr Vector3 With(Vector3 v, std::optional<float> x, std::optional<float> y, std::optional<float> z) {
    return {x.value_or(v.x), y.value_or(v.y), z.value_or(v.z)};
}

constexpr Vector3 With(Vector2 v, float z) {
    return {v.x, v.y, z};
}

template<class Vector> constexpr Vector Round(Vector v, int digits) {
    return Each(v, [digits](float component) { return FloatExtensions::Round(component, digits); });
}

template<class Vector> Vector Ceil(Vector v, int digits) {
    return Each(v, [digits](float component) { return FloatExtensions::Ceil(component, digits); });
}

template<class Vector> Vector Floor(Vector v, int digits) {
    return Each(v, [digits](float component) { return FloatExtensions::Floor(component, digits); });
}

template<class Vector> constexpr Vector RoundNearest(Vector v, float interval) {
    return Each(v, [interval](float component) { return FloatExtensions::RoundNearest(component, interval); });
}

// Returns `min` if it is larger than `max`.
constexpr float Clamp(float value, float min, float max) {
    return value < min ? min : value > max ? max : value;
}

constexpr Vector2 Clamp(Vector2 v, Vector2 min, Vector2 max) {
    return {Clamp(v.x, min.x, max.x), Clamp(v.y, min.y, max.y)};
}

constexpr Vector3 Clamp(Vector3 v, Vector3 min, Vector3 max) {
    return {Clamp(v.x, min.x, max.x), Clamp(v.y, min.y, max.y), Clamp(v.z, min.z, max.z)};
}

// Compares the rounded values, not the difference. So values that are close together can differ, and values almost one
// unit of the last digit apart can be equal. The simulation depends on exactly this.
constexpr bool EqualsWithTolerance(float a, float b, int digits) {
    if (a == b)
        return true;
    const auto power = static_cast<float>(FloatExtensions::PowerOfTen(digits));
    return FloatExtensions::RoundToInt(a * power) == FloatExtensions::RoundToInt(b * power);
}

constexpr bool EqualsWithTolerance(Vector2 a, Vector2 b, int digits) {
    return EqualsWithTolerance(a.x, b.x, digits) && EqualsWithTolerance(a.y, b.y, digits);
}

constexpr bool EqualsWithTolerance(Vector3 a, Vector3 b, int digits) {
    return EqualsWithTolerance(a.x, b.x, digits) && EqualsWithTolerance(a.y, b.y, digits) &&
           EqualsWithTolerance(a.z, b.z, digits);
}

// Rotates counter-clockwise.
Vector2 Rotate(Vector2 v, float degrees);

inline float DistanceTo(Vector2 a, Vector2 b) {
    const Vector2 way = a - b;
    return std::sqrt(way.x * way.x + way.y * way.y);
}

inline float DistanceTo(Vector2 a, Vector2 b, int digits) {
    return FloatExtensions::Round(DistanceTo(a, b), digits);
}

// Example: "{1.5, -2}". Rounds to 4 decimals.
std::string Description(Vector2 v);
std::string Description(Vector3 v);

} // namespace warren::VectorExtensions
