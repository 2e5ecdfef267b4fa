#pragma once

namespace warren {

class LevelEnvironment;

// Acts on many entities at once, at the end of each tick. During the tick, entities queue requests. Requests for
// entities that leave the level before the end of the tick are ignored.
class ISyncedUpdatableSystem {
public:
    bool skipUpdates = false;

    explicit ISyncedUpdatableSystem(LevelEnvironment& level) : environment(level) {}
    ISyncedUpdatableSystem(const ISyncedUpdatableSystem&) = delete;
    ISyncedUpdatableSystem& operator=(const ISyncedUpdatableSystem&) = delete;
    virtual ~ISyncedUpdatableSystem() = default;

    virtual void SyncedUpdate() = 0;

    // Called whenever a level is set up. Must clear everything that belongs to the previous round.
    virtual void ResetSystem() {}

protected:
    LevelEnvironment& environment;
};

} // namespace warren
