/*
 * Blends colours, turns distances into soft edges and computes repeating patterns. Noise blends
 * hashed values at cell corners, while PointDistance and CellBorder share one search for the two
 * nearest points. Nothing is stored between calls, so equal arguments give equal pixels.
 */
#include "Brush.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace warren {

namespace {

uint32_t Hash(int x, int y, int period, uint32_t seed) {
    // The second modulo brings negative cells into range: with period 4, cell -1 becomes 3.
    // `period` must be positive.
    const auto wrap = [period](int value) { return static_cast<uint32_t>((value % period + period) % period); };
    uint32_t hash = wrap(x) * 0x9e3779b1u ^ wrap(y) * 0x85ebca77u ^ (seed + 1) * 0xc2b2ae3du;
    hash = (hash ^ hash >> 15) * 0x2c1b3c6du;
    hash = (hash ^ hash >> 12) * 0x297a2d39u;
    return hash ^ hash >> 15;
}

float ToUnit(uint32_t hash) {
    return static_cast<float>(hash & 0xffff) / 0xffff;
}

// Points lie 0.2 to 0.8 into their cells. The cell's own point is at most 1.13 away and those
// beyond the 3 by 3 block at least 1.2, so the nearest is always found.
std::pair<float, float> ClosestPoints(Vector2 cell, int period, uint32_t seed) {
    const int x = static_cast<int>(std::floor(cell.x));
    const int y = static_cast<int>(std::floor(cell.y));
    float first = 4;
    float second = 4;
    for (int dy = -1; dy <= 1; ++dy) {
        for (int dx = -1; dx <= 1; ++dx) {
            const uint32_t hash = Hash(x + dx, y + dy, period, seed);
            const float px = static_cast<float>(x + dx) + 0.2f + 0.6f * ToUnit(hash) - cell.x;
            const float py = static_cast<float>(y + dy) + 0.2f + 0.6f * ToUnit(hash >> 16) - cell.y;
            const float distance = std::hypot(px, py);
            // `second` must be updated before `first`: if 0.3 follows a nearest distance of 0.5,
            // 0.5 moves to second place.
            second = std::min(second, std::max(first, distance));
            first = std::min(first, distance);
        }
    }
    return {first, second};
}

} // namespace

Color Over(Color front, Color back) {
    const float alpha = front.a + back.a * (1 - front.a);
    // Avoids a division by zero where both colours are transparent.
    if (alpha <= 0)
        return {0, 0, 0, 0};
    Color color = Mix(back, front, front.a / alpha);
    color.a = alpha;
    return color;
}

Color Faded(Color color, float alpha) {
    color.a *= alpha;
    return color;
}

float Smooth(float from, float to, float value) {
    // `from` and `to` must differ. If `to` is smaller, both differences change sign, which makes
    // the curve fall.
    const float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

float Cover(float distance, float softness) {
    // Exactly half covered at distance 0.
    return 1 - Smooth(-softness, softness, distance);
}

float Noise(Vector2 cell, int period, uint32_t seed) {
    const float left = std::floor(cell.x);
    const float top = std::floor(cell.y);
    const int x = static_cast<int>(left);
    const int y = static_cast<int>(top);
    const float across = Smooth(0, 1, cell.x - left);
    const float down = Smooth(0, 1, cell.y - top);
    const auto at = [&](int dx, int dy) { return ToUnit(Hash(x + dx, y + dy, period, seed)); };
    return std::lerp(std::lerp(at(0, 0), at(1, 0), across), std::lerp(at(0, 1), at(1, 1), across), down);
}

float PointDistance(Vector2 cell, int period, uint32_t seed) {
    return ClosestPoints(cell, period, seed).first;
}

float CellBorder(Vector2 cell, int period, uint32_t seed) {
    const auto [first, second] = ClosestPoints(cell, period, seed);
    return second - first;
}

} // namespace warren
