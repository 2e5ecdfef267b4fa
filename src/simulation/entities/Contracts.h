#pragma once

#include <cstdint>
#include <string>

// Interfaces through which the pool, the environment and the gameplay manager call the components of an entity. A
// component implements those that it needs.
namespace warren {

class LevelEnvironment;
class UpdateRow;
enum class EndResult : int32_t;

// The order in which OnPool() and OnUnpooled() are called for the components of an entity, lowest first.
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

// Updated once per tick. The component classes take turns in the order of SyncedUpdateComponentOrder.h.
class ISyncedUpdatable {
public:
    // If true, SyncedUpdate() isn't called, but the component keeps its position in the update order.
    bool skipUpdates = false;

    virtual void SyncedUpdate(int gameplayTick, int timeScaledTicks) = 0;

    // If true, the component gets no more updates until LevelEnvironment::AddSyncedUpdatableComponent() is called.
    virtual bool ShouldStopUpdates() { return false; }

    // Whether updates would change nothing at present. An idle component sleeps, so code that gives
    // it something to do must call Wake().
    virtual bool IsIdle() const { return false; }
    void Wake();

    bool IsInTicks() const { return _row != nullptr; }

protected:
    ~ISyncedUpdatable() = default;

private:
    friend class UpdateRow;

    static constexpr uint32_t NoIndex = UINT32_MAX;

    UpdateRow* _row = nullptr; // null while the component gets no updates
    uint32_t _index = NoIndex; // this component's index in `_row`
};

// Updated even while a new level spawns, before the round can start.
class IPreSpawnSyncedUpdatable : public ISyncedUpdatable {
protected:
    ~IPreSpawnSyncedUpdatable() = default;
};

// Has state that is part of the hashes in replays.
class IStateHashable {
public:
    virtual int32_t StateHash() const = 0;
    virtual std::string StateDescription() const = 0;

protected:
    ~IStateHashable() = default;
};

// Notified when the entity has been added to the level: look-ups find it, it stands on its ground, and it gets updates.
class IEnvironmentAddListener {
public:
    virtual void OnEnvironmentDidAdd(LevelEnvironment& environment) = 0;

protected:
    ~IEnvironmentAddListener() = default;
};

// Notified before the entity leaves the level. Only components on the entity's own object are
// notified, not those on child objects.
class IEnvironmentRemoveListener {
public:
    virtual void OnEnvironmentWillRemove(LevelEnvironment& environment) = 0;

protected:
    ~IEnvironmentRemoveListener() = default;
};

// Notified when the builder has changed the start features of the entity's tile object. The
// component must apply them immediately.
class IStartFeatureOption {
public:
    virtual void OnStartFeatureUpdated() = 0;

protected:
    ~IStartFeatureOption() = default;
};

// Each of the four functions below is called for all entities of the level, in the order of the entities.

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
