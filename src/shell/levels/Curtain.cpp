/*
 * Covers the screen with a sea that leaves a round hole, which shrinks as the curtain closes.
 * Close and CloseAtOnce set the state, Advance moves the openness between 0 and 1 over half a
 * second, and Draw derives the radius of the hole from it. The sea and its foam are rings around
 * the hole.
 */
#include "shell/levels/Curtain.h"

#include "core/ColorExtensions.h"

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
        // Each segment is a quadrilateral between two neighbouring angles, 5.625 degrees apart.
        const std::array corners = {center + former * inner, center + former * outer, center + next * outer,
                                    center + next * inner};
        list.AddShape(corners, {}, color);
        former = next;
    }
}

} // namespace

void Curtain::Close(float delay) {
    _isOpen = false;
    _delay = delay;
}

// Since the openness is already 0, Advance won't report this closing.
void Curtain::CloseAtOnce() {
    _isOpen = false;
    _openness = 0;
}

bool Curtain::Advance(float seconds) {
    constexpr float Seconds = 0.5f;
    if (_isOpen) {
        _openness = std::min(_openness + seconds / Seconds, 1.f);
        return false;
    }
    if (_openness <= 0)
        return false;
    // The delay counts only while closing; opening ignores it.
    _delay -= seconds;
    if (_delay <= 0)
        _openness -= seconds / Seconds;
    // True only in the step that finishes closing. Later calls return false above, so the caller
    // can start its next action exactly once.
    return _openness <= 0;
}

void Curtain::Draw(DrawList& list, Vector2 center, float aspect, Color sea, Color foam) const {
    if (_openness >= 1)
        return;
    // The screen reaches from -aspect to aspect and from -1 to 1. With the centre at (0.5, 0) and
    // an aspect of 1.5, the farthest corner is hypot(2, 1), about 2.24, away.
    const float farthestCorner = std::hypot(std::abs(center.x) + aspect, std::abs(center.y) + 1);
    // The last step may take the openness below 0, and the limit keeps the radius from becoming
    // negative. At an openness of 0.5, the radius is 0.75 of the full distance.
    const float closed = std::min(1 - _openness, 1.f);
    // The hole shrinks slowly while it is large, and fast while it is small.
    const float radius = (1 - closed * closed) * farthestCorner;
    // Below a radius of 0.12 the foam gets thinner with the hole, so nothing of it is left when
    // the curtain is closed.
    const float crest = std::min(0.012f, 0.1f * radius);
    const float swell = 4 * crest;
    const Color spray = ColorExtensions::With(foam, {}, {}, {}, 0.5f);
    DrawRing(list, center, radius, radius + crest / 2, spray);
    DrawRing(list, center, radius + crest / 2, radius + crest, foam);
    DrawRing(list, center, radius + crest, radius + swell, Mix(sea, foam, 0.4f));
    // The sides of a polygon are nearer to the centre than its corners, so the outer radius is a little larger.
    DrawRing(list, center, radius + swell, 1.1f * farthestCorner, sea);
}

} // namespace warren
