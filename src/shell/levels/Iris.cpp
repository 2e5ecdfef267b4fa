/*
 * Draws the sea around the hole as four concentric rings: translucent spray, foam, a mixed swell
 * and plain sea. Each ring begins where the one before it ends, so the translucent spray has no
 * other ring beneath it.
 */
#include "shell/levels/Iris.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

constexpr int Segments = 64;

void DrawRing(DrawList& list, Vector2 center, float inner, float outer, Color color) {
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

void Iris::Draw(DrawList& list, Vector2 center, float openness, float aspect, Color sea, Color foam) {
    // Distance from the hole's center to the farthest corner. With center (0.5, 0) and aspect 1.5,
    // it is hypot(2, 1), about 2.24, so openness 0.5 gives a radius of 1.12.
    const float farthestCorner = std::hypot(std::abs(center.x) + aspect, std::abs(center.y) + 1);
    const float radius = openness * farthestCorner;
    // Below a radius of 0.12 the waves shrink with the hole, and at 0 they vanish.
    const float crest = std::min(0.012f, 0.1f * radius);
    const float swell = 4 * crest;
    const Color spray = {foam.r, foam.g, foam.b, 0.5f};
    DrawRing(list, center, radius, radius + crest / 2, spray);
    DrawRing(list, center, radius + crest / 2, radius + crest, foam);
    DrawRing(list, center, radius + crest, radius + swell, Mix(sea, foam, 0.4f));
    // The polygon's sides lie nearer than its corners.
    DrawRing(list, center, radius + swell, 1.1f * farthestCorner, sea);
}

} // namespace warren
