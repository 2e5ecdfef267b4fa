#pragma once

#include "core/Direction.h"
#include "core/EaseFunction.h"
#include "engine/Vector.h"

namespace warren {

// The progress of one ease, in ticks, or in seconds when it is advanced by frame times. A plain value: it may be
// stored and copied at any moment.
struct Easer {
    float elapsed = 0; // keeps growing after the end
    float tickDuration = 0;
    EaseFunction easeFunction = EaseFunction::Linear;
    float easedProgress = 0;

    Easer() = default;
    Easer(float duration, EaseFunction function) : tickDuration(duration), easeFunction(function) {}

    // Without a duration nothing advances.
    float UpdateProgress(float ticks);

    // The curve at another moment, unclamped: before the start and after the end it runs on.
    float FutureEasedProgress(float ticksFromNow) const {
        return Easing::ApplyEaseToProgress((ticksFromNow + elapsed) / tickDuration, easeFunction);
    }

    bool IsComplete() const { return elapsed >= tickDuration; }
    // With fractional ticks this can hold several times in a row.
    bool IsHalfwayComplete() const;
    float TicksUntilComplete() const { return tickDuration - elapsed; }

    // Also forgets the duration, so that it stands still until it gets a new one.
    void Reset() { elapsed = tickDuration = easedProgress = 0; }
};

// From start through middle to end.
struct FloatEaser : Easer {
    float start = 0;
    float middle = 0;
    float end = 0;
    float current = 0;

    FloatEaser() = default;
    FloatEaser(float from, float mid, float to, float duration, EaseFunction function)
        : Easer(duration, function), start(from), middle(mid), end(to), current(from) {}
    FloatEaser(float from, float to, float duration, EaseFunction function)
        : FloatEaser(from, (from + to) * 0.5f, to, duration, function) {}

    float Update(float ticks);
    float ValueAtProgress(float progress) const;
};

struct VectorEaser : Easer {
    Vector3 start;
    Vector3 end;
    Vector3 current;

    VectorEaser() = default;
    VectorEaser(Vector3 from, Vector3 to, float duration, EaseFunction function)
        : Easer(duration, function), start(from), end(to), current(from) {}

    Vector3 Update(float ticks);

    Vector3 PositionAtProgress(float progress) const { return PositionAtProgress(progress, start, end); }
    static Vector3 PositionAtProgress(float progress, Vector3 start, Vector3 end) {
        return start + (end - start) * progress;
    }

    // Where it will be, or was for negative ticks. Needs a duration.
    Vector3 FuturePosition(float ticksFromNow) const { return PositionAtProgress(FutureEasedProgress(ticksFromNow)); }

    warren::Direction Direction() const;
    float Distance() const;
};

} // namespace warren
