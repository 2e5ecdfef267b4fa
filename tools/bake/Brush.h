#pragma once

#include "engine/Color.h"
#include "engine/Vector.h"

#include <cstdint>

namespace warren {

// What the painters of terrain mix their pictures from.

constexpr Color Rgb(uint32_t hex, float alpha = 1) {
    return {static_cast<float>(hex >> 16 & 255) / 255, static_cast<float>(hex >> 8 & 255) / 255,
            static_cast<float>(hex & 255) / 255, alpha};
}

Color Over(Color front, Color back);
Color Faded(Color color, float alpha);

// 0 below `from`, 1 above `to`, and smooth between them.
float Smooth(float from, float to, float value);

// How much of a pixel lies inside, for a distance in tiles that is negative there.
float Cover(float distance, float softness = 0.008f);

// These repeat after `period` cells; `seed` gives other ones.
float Noise(Vector2 cell, int period, uint32_t seed = 0);         // softly between 0 and 1
float PointDistance(Vector2 cell, int period, uint32_t seed = 0); // to the closest of the points strewn one a cell

float CellBorder(Vector2 cell, int period, uint32_t seed = 0); // 0 halfway between the two closest, then growing

} // namespace warren
