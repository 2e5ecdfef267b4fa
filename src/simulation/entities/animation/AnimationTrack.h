#pragma once

namespace warren {

// Animations on different tracks play at the same time. All entities use these tracks.
enum class AnimationTrack : int {
    Primary,   // what the body does: spawn, move, attack, death
    Secondary, // a lasting state, shown together with the primary animation: on or off, floating, triggered
    Rotate,
    Blink, // short reactions, for example to a hit
    Poison,
    Burn,
    Charm,
    Freeze, // continues while all other tracks of a frozen entity stand still
    Engine,
};

} // namespace warren
