#pragma once

#include "engine/Routine.h"
#include "engine/TrackEntry.h"

#include <memory>

namespace warren {

// A running routine and the animation that belongs to it.
struct RoutineTrackEntry {
    std::shared_ptr<TrackEntry> trackEntry;
    RoutineHandle routine;

    // Seconds until the end of the animation.
    float TimeRemaining() const { return trackEntry->Duration() - trackEntry->Time(); }
};

} // namespace warren
