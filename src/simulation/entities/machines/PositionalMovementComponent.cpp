/*
 * Moves an entity back and forth on the straight line between two waypoints. OnUnpooled() works
 * out the line and the speed, StartMovementTowardsNextWaypoint() lifts the pause, and
 * SyncedUpdate() then moves the entity along. Reverse() turns it before it reaches a waypoint, and
 * Pause() hands it to the easing component, which brings it to rest on a coordinate. While an ease
 * runs, it takes precedence over the line. Derived classes react through the hooks for beginning,
 * reversing and pausing.
 */
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include "core/VectorExtensions.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/StateHash.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

using PositionalMovementComponentExtensions::HasPositionalMovement;

void PositionalMovementComponent::OnPool() {
    _isPaused = true;
    _canMove = false;
    _isPendingReversal = false;
    _currentWaypointIndex = 0;
    _totalMovementDistance = 0;
    distancePerTick = 0;
}

void PositionalMovementComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    const PositionalMovement* movement = PositionalMovementComponentExtensions::GetPositionalMovement(entity);
    // Without a valid movement the entity can never be started. The check for a positive duration
    // also protects the division that sets distancePerTick.
    _canMove = entity->environment && movement && movement->IsValid() && movement->TickDuration() > 0;
    if (!_canMove) {
        entity->easingComponent->StopUpdates();
        return;
    }

    const Coordinate start = entity->tileObject->startCoordinate;
    waypoints = {LevelEnvironment::CenterForCoordinate(start),
                 LevelEnvironment::CenterForCoordinate(movement->EndCoordinate(start))};
    _totalMovementDistance = VectorExtensions::DistanceTo(waypoints[0], waypoints[1]);
    // The duration is the time for one tile: 20 ticks give 0.05 tiles per tick.
    distancePerTick = FloatExtensions::Round(1 / static_cast<float>(movement->TickDuration()), 4);
}

void PositionalMovementComponent::SyncedUpdate(int, int timeScaledTicks) {
    // Allows one reversal per update; Reverse() sets the flag and ignores further calls until the
    // next update clears it.
    _isPendingReversal = false;
    if (!_isPaused)
        UpdateEntityPosition(timeScaledTicks);
}

void PositionalMovementComponent::UpdateEntityPosition(int timeScaledTicks) {
    const Passage passage = ActivePositionInTicksFromNow(static_cast<float>(timeScaledTicks));
    entity->positionTracker->UpdatePosition(passage.position);
    _currentWaypointIndex = passage.waypointIndex;
}

// Used both to move the entity and to predict its position. With a different prediction, steps onto moving ground would
// miss the ground.
PositionalMovementComponent::Passage
PositionalMovementComponent::ActivePositionInTicksFromNow(float timeScaledTicks) const {
    if (EasingComponentExtensions::IsEasingIntoPosition(entity)) {
        // The index follows from where the ease will end, so that the movement carries on from the
        // right waypoint afterwards.
        const EasingComponent& easing = *entity->easingComponent;
        return {easing.FuturePosition(timeScaledTicks), WaypointIndexAt(easing.EaseEndPosition())};
    }

    const Vector2 from = FromWaypoint();
    const Vector2 to = ToWaypoint();
    const Vector2 way = DirectionExtensions::ToVector2(DirectionExtensions::DirectionTowards(from, to));
    const float travelled = VectorExtensions::DistanceTo(entity->WorldCenter(), from);
    const float remaining = _totalMovementDistance - travelled;
    const float step = distancePerTick * timeScaledTicks;
    // Example with waypoints 3 tiles apart: at 2.9 tiles, a step of 0.25 exceeds the remaining
    // 0.1, so the entity turns and ends up 0.15 tiles back from `to`. A step is expected to
    // contain one turn at most.
    if (step < remaining)
        return {from + way * (travelled + step), _currentWaypointIndex};

    const float ticksAfterTurn = timeScaledTicks - remaining / distancePerTick;
    return {to - way * (ticksAfterTurn * distancePerTick), NextWaypointIndex()};
}

int PositionalMovementComponent::WaypointIndexAt(Vector2 position) const {
    for (int i = 1; i >= 0; --i) {
        if (VectorExtensions::EqualsWithTolerance(waypoints[i], position, 4))
            return i;
    }
    // An ease may end between the waypoints, and then the index stays as it is.
    return _currentWaypointIndex;
}

Direction PositionalMovementComponent::CurrentDirection() const {
    if (!_isPaused)
        return DirectionExtensions::DirectionTowards(FromWaypoint(), ToWaypoint());
    // A paused entity can still be gliding to its resting place, and has a direction until it gets
    // there.
    return EasingComponentExtensions::IsEasingIntoPosition(entity) ? entity->easingComponent->EaseDirection()
                                                                   : Direction::None;
}

void PositionalMovementComponent::StartMovementTowardsNextWaypoint() {
    if (!_isPaused || !_canMove)
        return;
    SetPaused(false);
    LeaveGround();
    PositionalMovementComponentDidBeginMoving();
}

void PositionalMovementComponent::Pause() {
    if (const auto coordinate = NearestCoordinate(entity))
        Pause(*coordinate);
}

void PositionalMovementComponent::Pause(Coordinate endCoordinate) {
    if (_isPaused)
        return;
    SetPaused(true);
    // An ease that is already running has its own destination, so `endCoordinate` is used only
    // when there is none.
    if (!EasingComponentExtensions::IsEasingIntoPosition(entity))
        EaseInto(endCoordinate);
    PositionalMovementComponentDidPause();
}

void PositionalMovementComponent::EaseInto(Coordinate coordinate) {
    // Grounding waits for the end of the ease. If the call returns false, it is done at once.
    if (!EasingComponentExtensions::QueueEaseIntoCoordinate(*entity, coordinate, {}, [this] { StandOnGround(); }))
        StandOnGround();
}

// Takes the entity off the ground under it when it begins to move, unless that ground moves, too.
void PositionalMovementComponent::LeaveGround() const {
    LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
    if (ground && !HasPositionalMovement(ground))
        entity->groundedComponent->UngroundFrom(ground);
}

void PositionalMovementComponent::StandOnGround() const {
    // This also runs as the callback of an ease, and by then the entity may have been started
    // again. A moving entity must not be tied to the ground below it.
    if (!_isPaused || !entity->groundedComponent)
        return;
    LevelEntity* ground = entity->environment->GroundEntityAtPosition(entity->WorldCenter());
    if (ground && !ground->floatableComponent && !HasPositionalMovement(ground))
        entity->groundedComponent->GroundTo(ground);
}

void PositionalMovementComponent::SetPaused(bool isPaused) {
    _isPaused = isPaused;
    Wake();
    entity->UpdateIsMoving();
}

void PositionalMovementComponent::Reverse(Direction reversalDirection) {
    // Skips a second reversal within the same update, and one towards the direction the entity
    // already takes. Without this, two bumps in one update would cancel each other out.
    if (_isPendingReversal || reversalDirection == CurrentDirection())
        return;
    _isPendingReversal = true;
    Wake();
    // Swapped before the entity is moved below, because the position is worked out from the
    // current waypoints.
    _currentWaypointIndex = NextWaypointIndex();

    if (EasingComponentExtensions::IsEasingIntoPosition(entity)) {
        const EasingComponent& easing = *entity->easingComponent;
        const Direction back = DirectionExtensions::Opposite(easing.EaseDirection());
        const Coordinate end = LevelEnvironment::CoordinateAt(easing.EaseEndPosition());
        // The new end lies one tile back from the old one: an ease to the right that would end at
        // x = 4 now ends at x = 3.
        EaseInto(end.CoordinateInDirection(back));
    } else if (!_isPaused) {
        // Moves away in the new direction immediately instead of waiting for the next update.
        UpdateEntityPosition(entity->environment->SyncedDeltaTicks());
    }
    PositionalMovementComponentDidReverse(reversalDirection);
}

int32_t PositionalMovementComponent::StateHash() const {
    // Built from the same three values as StateDescription(); keep the two in step, so that a
    // differing hash can be explained by the text.
    return RoundedPositionHash(entity->WorldCenter()) ^ int32_t(IsActive()) ^ _currentWaypointIndex;
}

std::string PositionalMovementComponent::StateDescription() const {
    return VectorExtensions::Description(entity->WorldCenter()) + " isActive: " + (IsActive() ? "True" : "False") +
           " currentWaypointIndex: " + std::to_string(_currentWaypointIndex);
}

namespace PositionalMovementComponentExtensions {

const PositionalMovement* GetPositionalMovement(const LevelEntity* entity) {
    if (!entity || !entity->tileObject)
        return nullptr;
    // Within a level the environment decides the movement; outside one, the tile object's own
    // setting is used.
    return entity->environment ? entity->environment->GetPositionalMovement(*entity->tileObject)
                               : entity->tileObject->GetPositionalMovement();
}

// Also true for an entity that is paused but has a movement, unlike HasActivePositionalMovement().
// LeaveGround() and StandOnGround() rely on this to treat stopped moving ground as moving ground.
bool HasPositionalMovement(const LevelEntity* entity) {
    return HasActivePositionalMovement(entity) || GetPositionalMovement(entity); // the faster check first
}

bool HasActivePositionalMovement(const LevelEntity* entity) {
    return entity && entity->positionalMovementComponent && entity->positionalMovementComponent->IsActive();
}

} // namespace PositionalMovementComponentExtensions

} // namespace warren
