#pragma once

namespace warren {

// Animations on different tracks play at the same time. All entities use these tracks.
enum class AnimationTrack : int {
    Primary,   // what the body does: spawn, move, attack, death
    Secondary, // a state shown beside that: on and off, floating, triggered
    Rotate,
    Blink, // short reactions, like a hit
    Poison,
    Burn,
    Charm,
    Freeze, // goes on while everything else of a frozen entity stands still
    Engine,
};

} // namespace warren
