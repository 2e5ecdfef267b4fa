#pragma once

#include "engine/Color.h"
#include "engine/Vector.h"

#include <cstdint>

namespace warren {

// Colours, shapes and noise for painting terrain.

constexpr Color Rgb(uint32_t hex, float alpha = 1) {
    return {static_cast<float>(hex >> 16 & 255) / 255, static_cast<float>(hex >> 8 & 255) / 255,
            static_cast<float>(hex & 255) / 255, alpha};
}

Color Over(Color front, Color back);
Color Faded(Color color, float alpha);

// Rises smoothly from 0 at `from` to 1 at `to`. With `to` below `from`, it falls.
float Smooth(float from, float to, float value);

// How much of a pixel is covered by a shape. `distance` is measured in tiles from the shape's
// edge, and negative inside.
float Cover(float distance, float softness = 0.008f);

// The next three functions return random patterns that repeat after `period` cells. Each `seed` gives another pattern.

// Random values between 0 and 1 that change smoothly from cell to cell.
float Noise(Vector2 cell, int period, uint32_t seed = 0);

// Distance to the nearest random point. Each cell contains one.
float PointDistance(Vector2 cell, int period, uint32_t seed = 0);

// How much farther the second-nearest random point is than the nearest: 0 on the border between two cells.
float CellBorder(Vector2 cell, int period, uint32_t seed = 0);

} // namespace warren
