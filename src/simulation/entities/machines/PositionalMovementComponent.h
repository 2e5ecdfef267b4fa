#pragma once

#include "core/Coordinate.h"
#include "core/Direction.h"
#include "simulation/entities/EntityComponent.h"

#include <array>
#include <string>

namespace warren {

struct PositionalMovement;

// Moves its entity back and forth between its start tile and another tile. The movement can be paused on a tile, turns
// back at obstacles, and can be predicted.
class PositionalMovementComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    // A position on the way, and the index of the waypoint from which the entity moves there.
    struct Passage {
        Vector2 position;
        int waypointIndex = 0;
    };

    // The centres of the start tile and of the last tile.
    std::array<Vector2, 2> waypoints;

    float distancePerTick = 0; // in tiles per time-scaled tick

    void TakeSlots(ComponentSlots& slots) override { Take(slots.positionalMovementComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return _isPaused && !_isPendingReversal; }
    bool ShouldStopUpdates() override { return !_canMove; }

    bool IsPaused() const { return _isPaused; }
    bool IsActive() const { return !_isPaused; }

    // None while the entity stands still. While it slides onto a tile to stop there, the direction of that slide.
    Direction CurrentDirection() const;

    void StartMovementTowardsNextWaypoint();
    // Stops on the nearest tile.
    virtual void Pause();
    void Pause(Coordinate endCoordinate);

    // Called when something is in the way: turns towards the given direction, but only once per tick.
    void Reverse(Direction reversalDirection);

    // Predicts the position. Only correct if the entity turns back at most once in this time, so ask for no more than
    // the duration of one step.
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

// All functions accept null.
namespace PositionalMovementComponentExtensions {

// The movement that the level defines for the entity or for its group, even if it isn't running. Null if there is none.
const PositionalMovement* GetPositionalMovement(const LevelEntity* entity);
bool HasPositionalMovement(const LevelEntity* entity);
bool HasActivePositionalMovement(const LevelEntity* entity);

} // namespace PositionalMovementComponentExtensions

} // namespace warren
