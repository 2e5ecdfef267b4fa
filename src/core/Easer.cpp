/*
 * Moves a number or a position from start to end over a duration in ticks. Both Update() methods
 * first advance the shared clock in UpdateProgress(), then turn the eased progress into a value.
 */
#include "core/Easer.h"

#include "core/FloatExtensions.h"

namespace warren {

float Easer::UpdateProgress(float ticks) {
    // Written as a negation so that NaN is caught as well. The clock then stands still.
    if (!(tickDuration > 0))
        return easedProgress;

    elapsed += ticks;
    easedProgress = IsComplete() ? 1 : Easing::ApplyEaseToProgress(elapsed / tickDuration, easeFunction);
    return easedProgress;
}

bool Easer::IsHalfwayComplete() const {
    return FloatExtensions::RoundToInt(tickDuration * 0.5f) == FloatExtensions::RoundToInt(elapsed);
}

float FloatEaser::Update(float ticks) {
    const float progress = UpdateProgress(ticks);
    // Takes the end value itself, so the last step has no rounding error.
    return current = IsComplete() ? end : ValueAtProgress(progress);
}

float FloatEaser::ValueAtProgress(float progress) const {
    const bool isFirstHalf = progress < 0.5f;
    // Each half covers its own stretch: from 0 over 10 to 12, progress 0.75 gives 0.25 * 2 = 0.5,
    // doubled and added to 10, so 11.
    const float half = isFirstHalf ? (middle - start) * progress : (progress - 0.5f) * (end - middle);
    return FloatExtensions::Round((isFirstHalf ? start : middle) + (half + half), 4);
}

Vector3 VectorEaser::Update(float ticks) {
    const float progress = UpdateProgress(ticks);
    return current = IsComplete() ? end : PositionAtProgress(progress);
}

Direction VectorEaser::Direction() const {
    const Vector3 way = end - start;
    return DirectionExtensions::ToDirection({way.x, way.y});
}

float VectorEaser::Distance() const {
    const Vector3 way = start - end;
    return std::sqrt(way.x * way.x + way.y * way.y + way.z * way.z);
}

} // namespace warren
