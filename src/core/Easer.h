#pragma once

#include "core/Direction.h"
#include "core/EaseFunction.h"
#include "engine/Vector.h"

namespace warren {

// The progress of an animation with easing. Times are in ticks, or in seconds if UpdateProgress() gets frame times. An
// Easer is a plain value that can be copied and stored at any time.
struct Easer {
    float elapsed = 0; // keeps growing after the end
    float tickDuration = 0;
    EaseFunction easeFunction = EaseFunction::Linear;
    float easedProgress = 0;

    Easer() = default;
    Easer(float duration, EaseFunction function) : tickDuration(duration), easeFunction(function) {}

    // Advances the time and returns the eased progress. Does nothing if the duration is 0.
    float UpdateProgress(float ticks);

    // The eased progress at another time. It isn't clamped, so it continues before the start and after the end.
    float FutureEasedProgress(float ticksFromNow) const {
        return Easing::ApplyEaseToProgress((ticksFromNow + elapsed) / tickDuration, easeFunction);
    }

    bool IsComplete() const { return elapsed >= tickDuration; }
    // True only in the tick at half the duration, and false again after it. With fractional ticks it can be true
    // several times in a row.
    bool IsHalfwayComplete() const;
    float TicksUntilComplete() const { return tickDuration - elapsed; }

    // Clears the duration, too, so that nothing moves until a new one is set.
    void Reset() { elapsed = tickDuration = easedProgress = 0; }
};

// Changes a number from `start` through `middle` to `end`.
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

    // The position in `ticksFromNow` ticks; an earlier position if the number is negative. The duration must not be 0.
    Vector3 FuturePosition(float ticksFromNow) const { return PositionAtProgress(FutureEasedProgress(ticksFromNow)); }

    warren::Direction Direction() const;
    float Distance() const;
};

} // namespace warren
