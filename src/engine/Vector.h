/*
 * Plain value types with two or three floats, which start at zero and are added, subtracted and
 * scaled component by component.
 */
#pragma once

#include "engine/RecordFwd.h"

namespace warren {

// World coordinates in tiles: x grows to the east, y to the north.
struct Vector2 {
    float x = 0;
    float y = 0;

    // Compares exactly, so results that differ by a rounding error are unequal.
    friend bool operator==(const Vector2&, const Vector2&) = default;
    friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vector2 operator*(Vector2 v, float scale) { return {v.x * scale, v.y * scale}; }
};

struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    friend bool operator==(const Vector3&, const Vector3&) = default;
    friend Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vector3 operator*(Vector3 v, float scale) { return {v.x * scale, v.y * scale, v.z * scale}; }
};

// Must be visible wherever this description is used, so that the general template isn't
// instantiated in place of the definition in Vector.cpp.
template<> Record<Vector2> Describe();

} // namespace warren
