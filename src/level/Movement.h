#pragma once

#include "core/Coordinate.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

struct Movement {
    std::optional<int32_t> speed; // from 1 (slow) to 3 (fast); an object with any other speed doesn't move

    int32_t Speed() const { return speed.value_or(0); }
};

// Moves back and forth between the start cell and start + vector, along one axis.
struct PositionalMovement : Movement {
    std::optional<bool> startsOff;
    Coordinate vector;

    PositionalMovement() = default;
    explicit PositionalMovement(Coordinate way) : Movement{1}, vector(way) {}
    PositionalMovement(Coordinate start, Coordinate end) : PositionalMovement(end - start) {}

    bool IsValid() const { return Speed() > 0 && vector != Coordinate(); }
    bool StartsOff() const { return startsOff.value_or(false); }

    // Duration per tile: 96, 64 or 32 time-scaled ticks, depending on the speed; 0 if the object doesn't move. Such a
    // tick takes 16 ms, and 32 ms in slow time.
    int32_t TickDuration() const;
    int32_t NumberOfTilesMoved() const;
    Coordinate EndCoordinate(Coordinate start) const { return start + vector; }

    std::string ToString() const;
    int32_t GetHashCode() const;

    // A missing setting is equal to its default.
    friend bool operator==(const PositionalMovement& a, const PositionalMovement& b) {
        return a.vector == b.vector && a.Speed() == b.Speed() && a.StartsOff() == b.StartsOff();
    }
};

struct RotationalMovement : Movement {
    std::optional<bool> isClockwise;

    bool IsValid() const { return Speed() > 0; }
    bool IsClockwise() const { return isClockwise.value_or(false); }

    // Duration of a full turn: 192, 144 or 96 time-scaled ticks, depending on the speed; 0 if the object doesn't turn.
    int32_t TickDuration() const;

    int32_t GetHashCode() const;

    friend bool operator==(const RotationalMovement& a, const RotationalMovement& b) {
        return a.IsClockwise() == b.IsClockwise() && a.Speed() == b.Speed();
    }
};

template<> Record<PositionalMovement> Describe();
template<> Record<RotationalMovement> Describe();

} // namespace warren
