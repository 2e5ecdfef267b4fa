#pragma once

namespace warren {

// Times pass in four ways, and a number alone doesn't say which. Each is made from a plain number, none from another.

struct Frames {
    constexpr Frames(int frames) : count(frames) {}
    int count;
};

struct FixedSteps {
    constexpr FixedSteps(int steps) : count(steps) {}
    int count;
};

// Of game time, which stands still in a pause.
struct Seconds {
    constexpr Seconds(float time) : seconds(time) {}
    float seconds;
};

// For menus and time limits, which no slow motion holds up.
struct RealSeconds {
    constexpr RealSeconds(float time) : seconds(time) {}
    float seconds;
};

} // namespace warren
