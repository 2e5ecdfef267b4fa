#pragma once

namespace warren {

class LevelEnvironment;

class MoveLandingProjector {
public:
    explicit MoveLandingProjector(LevelEnvironment& level) : environment(level) {}

private:
    [[maybe_unused]] LevelEnvironment& environment;
};

} // namespace warren
