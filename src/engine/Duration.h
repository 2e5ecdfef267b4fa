#pragma once

namespace warren {

// Durations in four units. The types prevent mixing them up: a plain number converts to each of them, but none converts
// to another.

struct Frames {
    constexpr Frames(int frames) : count(frames) {}
    int count;
};

struct FixedSteps {
    constexpr FixedSteps(int steps) : count(steps) {}
    int count;
};

// Game time: scaled by FrameClock::timeScale, so it stands still while the game is paused.
struct Seconds {
    constexpr Seconds(float time) : seconds(time) {}
    float seconds;
};

// Real time, for menus and time limits: unaffected by pauses and slow motion.
struct RealSeconds {
    constexpr RealSeconds(float time) : seconds(time) {}
    float seconds;
};

} // namespace warren
