/*
 * Keeps a reference to the level it is built with, nothing more.
 */
#pragma once

namespace warren {

class LevelEnvironment;

class ContainerSystem {
public:
    explicit ContainerSystem(LevelEnvironment& level) : environment(level) {}

private:
    [[maybe_unused]] LevelEnvironment& environment;
};

} // namespace warren
