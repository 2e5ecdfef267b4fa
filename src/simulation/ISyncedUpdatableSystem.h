#pragma once

namespace warren {

class LevelEnvironment;

// Acts on many entities at once, in its place at the end of each tick. What entities ask of a system during the tick it
// keeps by their ids, so that nothing happens to one that has gone meanwhile.
class ISyncedUpdatableSystem {
public:
    bool skipUpdates = false;

    explicit ISyncedUpdatableSystem(LevelEnvironment& level) : environment(level) {}
    ISyncedUpdatableSystem(const ISyncedUpdatableSystem&) = delete;
    ISyncedUpdatableSystem& operator=(const ISyncedUpdatableSystem&) = delete;
    virtual ~ISyncedUpdatableSystem() = default;

    virtual void SyncedUpdate() = 0;

    // At every set-up of a level; nothing of the round before may stay.
    virtual void ResetSystem() {}

protected:
    LevelEnvironment& environment;
};

} // namespace warren
