#pragma once

#include "core/Coordinate.h"
#include "core/Direction.h"
#include "simulation/entities/EntityComponent.h"

#include <array>
#include <string>

namespace warren {

struct PositionalMovement;

// Moves its entity to and fro between the tile where it starts and another one, the same way each tick. It can be
// paused onto a tile and turned around by what it meets, and knows where it will be.
class PositionalMovementComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    // A place on the way, and the waypoint that was left last when the entity is there.
    struct Passage {
        Vector2 position;
        int waypointIndex = 0;
    };

    // The centres of the first and of the last tile.
    std::array<Vector2, 2> waypoints;

    float distancePerTick = 0; // time-scaled

    void TakeSlots(ComponentSlots& slots) override { Take(slots.positionalMovementComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return _isPaused && !_isPendingReversal; }
    bool ShouldStopUpdates() override { return !_canMove; }

    bool IsPaused() const { return _isPaused; }
    bool IsActive() const { return !_isPaused; }

    // None while it stands; while it settles onto a tile, the way there.
    Direction CurrentDirection() const;

    void StartMovementTowardsNextWaypoint();
    // Onto the nearest tile.
    virtual void Pause();
    void Pause(Coordinate endCoordinate);

    // What blocks it wants it to go that way. Once a tick at most.
    void Reverse(Direction reversalDirection);

    // Looks no further than one turn: the time asked for is at most that of one move.
    Passage ActivePositionInTicksFromNow(float timeScaledTicks) const;

    Vector2 FromWaypoint() const { return waypoints[_currentWaypointIndex]; }
    Vector2 ToWaypoint() const { return waypoints[NextWaypointIndex()]; }

    int32_t StateHash() const override;
    std::string StateDescription() const override;

protected:
    virtual void PositionalMovementComponentDidBeginMoving() {}
    virtual void PositionalMovementComponentDidReverse(Direction) {}
    virtual void PositionalMovementComponentDidPause() {}

private:
    int NextWaypointIndex() const { return 1 - _currentWaypointIndex; }
    int WaypointIndexAt(Vector2 position) const;
    void SetPaused(bool isPaused);
    void EaseInto(Coordinate coordinate);
    void LeaveGround() const;
    void StandOnGround() const;
    void UpdateEntityPosition(int timeScaledTicks);

    bool _isPaused = true;
    bool _canMove = false;
    bool _isPendingReversal = false;
    int _currentWaypointIndex = 0;
    float _totalMovementDistance = 0;
};

// Null entities are asked too.
namespace PositionalMovementComponentExtensions {

// The movement that the level gives the entity, which may be that of its group, whether it runs or not.
const PositionalMovement* GetPositionalMovement(const LevelEntity* entity);
bool HasPositionalMovement(const LevelEntity* entity);
bool HasActivePositionalMovement(const LevelEntity* entity);

} // namespace PositionalMovementComponentExtensions

} // namespace warren
