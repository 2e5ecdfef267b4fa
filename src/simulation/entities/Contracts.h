#pragma once

#include <cstdint>
#include <string>

// How the pool, the environment and the gameplay manager reach the components of an entity. Which contracts a component
// keeps is found once, when its entity is created.
namespace warren {

class LevelEnvironment;
class UpdateRow;
enum class EndResult : int32_t;

// The order in which the parts of one entity are told that it comes from or goes back to its pool, lowest first.
namespace PoolPriority {

enum : int {
    PositionTracker = -100,
    SkeletonAnimationComponent = -20,
    ElementPit = -10,
    Default = 0,
    ToggleEngineComponent = 9,
    GroundedComponent = 100,
};

} // namespace PoolPriority

// Advances once a tick, class by class in the order of SyncedUpdateComponentOrder.h.
class ISyncedUpdatable {
public:
    // Keeps its place in the order, but is passed over.
    bool skipUpdates = false;

    virtual void SyncedUpdate(int gameplayTick, int timeScaledTicks) = 0;

    // True takes it out of the ticks until it is added again.
    virtual bool ShouldStopUpdates() { return false; }

    // Whether its updates change nothing, and ShouldStopUpdates stays false, until somebody gives it work. Whoever does
    // must wake it.
    virtual bool IsIdle() const { return false; }
    void Wake();

    bool IsInTicks() const { return _row != nullptr; }

protected:
    ~ISyncedUpdatable() = default;

private:
    friend class UpdateRow;

    static constexpr uint32_t Nowhere = UINT32_MAX;

    UpdateRow* _row = nullptr; // while it is in the ticks
    uint32_t _place = Nowhere; // in the row
};

// Also advances while the level spawns, before the round can start.
class IPreSpawnSyncedUpdatable : public ISyncedUpdatable {
protected:
    ~IPreSpawnSyncedUpdatable() = default;
};

// Part of what a replay compares.
class IStateHashable {
public:
    virtual int32_t StateHash() const = 0;
    virtual std::string StateDescription() const = 0;

protected:
    ~IStateHashable() = default;
};

// The entity has its place in the level: it is found by look-ups, grounded and in the ticks.
class IEnvironmentAddListener {
public:
    virtual void OnEnvironmentDidAdd(LevelEnvironment& environment) = 0;

protected:
    ~IEnvironmentAddListener() = default;
};

// The entity is about to leave the level. Only components on the entity's own object are told.
class IEnvironmentRemoveListener {
public:
    virtual void OnEnvironmentWillRemove(LevelEnvironment& environment) = 0;

protected:
    ~IEnvironmentRemoveListener() = default;
};

// The builder has changed the start features of the entity's object: the component takes them on at once.
class IStartFeatureOption {
public:
    virtual void OnStartFeatureUpdated() = 0;

protected:
    ~IStartFeatureOption() = default;
};

// The four below are told to the whole level, in the order of its entities.

class IEnvironmentSetUpListener {
public:
    virtual void OnEnvironmentSetUpComplete() = 0;

protected:
    ~IEnvironmentSetUpListener() = default;
};

class IEnvironmentSpawnListener {
public:
    virtual void OnEnvironmentSpawnComplete(LevelEnvironment& environment) = 0;

protected:
    ~IEnvironmentSpawnListener() = default;
};

class IRoundStartListener {
public:
    virtual void OnRoundStart() = 0;

protected:
    ~IRoundStartListener() = default;
};

class IRoundEndListener {
public:
    virtual void OnRoundEnd(EndResult endResult) = 0;

protected:
    ~IRoundEndListener() = default;
};

} // namespace warren
