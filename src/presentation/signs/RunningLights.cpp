/*
 * Draws a row of equally spaced lights that seem to run along a bent line. Nothing is stored
 * between frames: the places follow from the seconds in Look alone. Lights shrink to nothing at
 * both ends and under covers.
 */
#include "presentation/signs/RunningLights.h"

#include "engine/Wrapped.h"
#include "engine/graphics/DrawList.h"
#include "presentation/signs/SignOrder.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// From 0 under one of them to 1 beside it.
float ShareSeen(Vector2 place, std::span<const Vector2> covers) {
    constexpr float HalfCover = 0.4f;
    constexpr float Edge = 0.15f;
    float seen = 1;
    for (const Vector2 cover : covers) {
        // The greater of both differences makes the cover a square. At 0.4 tiles from its middle
        // the share is 0, at 0.475 it is 0.5, and from 0.55 on it is 1.
        const float distance = std::max(std::abs(place.x - cover.x), std::abs(place.y - cover.y));
        seen = std::min(seen, (distance - HalfCover) / Edge);
    }
    return std::max(seen, 0.f);
}

} // namespace

void RunningLights::Draw(DrawList& list, const Sprite& light, const Way& way, const Look& look) {
    constexpr float Spacing = 0.3f;
    constexpr float TilesPerSecond = 0.8f;
    constexpr float Bend = 0.1f;
    const Vector2 line = way.end - way.start;
    const float length = std::hypot(line.x, line.y);
    const Vector2 aside = Vector2{-line.y, line.x} * (line.x < 0 ? -Bend : Bend);
    // After one spacing each light is where the next one was, so the shift can start again without
    // a visible jump.
    const float shift = Wrapped(look.seconds * TilesPerSecond, Spacing);
    for (float done = way.margin + shift; done < length - way.margin; done += Spacing) {
        const float share = done / length;
        // The factor 4 * share * (1 - share) is 0 at both ends and 1 in the middle, where the line
        // is a tenth of its length aside.
        const Vector2 place = way.start + line * share + aside * (4 * share * (1 - share));
        const float grown = std::min(
            {(done - way.margin) / Spacing, (length - way.margin - done) / Spacing, ShareSeen(place, way.covers)});
        const float size = look.size * grown;
        if (size > 0)
            list.Add(light, Transform2D::Of(place, 0, {size, size}), SignOrder, look.color);
    }
}

} // namespace warren
