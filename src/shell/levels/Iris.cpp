#include "shell/levels/Iris.h"

#include <array>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

constexpr Color CurtainColor{0.11f, 0.06f, 0.19f, 1};
constexpr int Segments = 64;
constexpr float Softness = 0.004f; // the width of each half-transparent ring at the rim

void DrawRing(DrawList& list, Vector2 center, float inner, float outer, float alpha) {
    Color color = CurtainColor;
    color.a = alpha;
    Vector2 former = {1, 0};
    for (int i = 1; i <= Segments; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / Segments;
        const Vector2 next = {std::cos(angle), std::sin(angle)};
        const std::array corners = {center + former * inner, center + former * outer, center + next * outer,
                                    center + next * inner};
        list.AddShape(corners, {}, color);
        former = next;
    }
}

} // namespace

void Iris::Draw(DrawList& list, Vector2 center, float openness, float aspect) {
    const float farthestCorner = std::hypot(std::abs(center.x) + aspect, std::abs(center.y) + 1);
    const float radius = openness * farthestCorner;
    DrawRing(list, center, radius, radius + Softness, 0.33f);
    DrawRing(list, center, radius + Softness, radius + 2 * Softness, 0.67f);
    // The polygon's sides lie nearer than its corners.
    DrawRing(list, center, radius + 2 * Softness, 1.1f * farthestCorner, 1);
}

} // namespace warren
