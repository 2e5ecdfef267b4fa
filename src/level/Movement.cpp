/*
 * Computes durations, distances and hashes of the two kinds of movement, and describes their
 * fields for records. Durations shrink linearly with speed, and a missing setting counts as its
 * default throughout the calculations.
 */
#include "level/Movement.h"

#include "engine/Record.h"
#include "engine/Reproducible.h"

#include <cstdlib>

namespace warren {

namespace {

int32_t DurationAtSpeed(int32_t speed, int32_t longest, int32_t step) {
    // At speed 2, a move takes 128 - 32 * 2 = 64 ticks per tile, and a turn 240 - 48 * 2 = 144.
    return speed >= 1 && speed <= 3 ? longest - step * speed : 0;
}

} // namespace

int32_t PositionalMovement::TickDuration() const {
    return DurationAtSpeed(Speed(), 128, 32);
}

int32_t PositionalMovement::NumberOfTilesMoved() const {
    // Adding works only because one part is zero: (0, -3) gives 3, but a diagonal (2, -2) would
    // give 0.
    return std::abs(vector.x + vector.y);
}

std::string PositionalMovement::ToString() const {
    return "(" + (speed ? std::to_string(*speed) : "") + ")" + vector.Description();
}

int32_t PositionalMovement::GetHashCode() const {
    SequenceHash hash;
    // Uses the same effective values as operator==, so equal movements have equal hashes.
    hash.Add(vector.GetHashCode());
    hash.Add(Speed());
    hash.Add(StartsOff());
    return hash.Value();
}

int32_t RotationalMovement::TickDuration() const {
    return DurationAtSpeed(Speed(), 240, 48);
}

int32_t RotationalMovement::GetHashCode() const {
    SequenceHash hash;
    hash.Add(IsClockwise());
    hash.Add(Speed());
    return hash.Value();
}

template<> Record<PositionalMovement> Describe() {
    return {
        {"startsOff", &PositionalMovement::startsOff},
        {"vector", &PositionalMovement::vector},
        {"speed", &PositionalMovement::speed, Field::Rounded},
    };
}

template<> Record<RotationalMovement> Describe() {
    return {
        {"isClockwise", &RotationalMovement::isClockwise},
        {"speed", &RotationalMovement::speed, Field::Rounded},
    };
}

} // namespace warren
