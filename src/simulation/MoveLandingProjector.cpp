/*
 * Predicts a landing by trying one source after the other: the landing stored in the step, the
 * neighbouring piece of a linked group, ground that is already at the target, ground that arrives
 * there in time, and otherwise the bare target position. Nearby entities are gathered in the
 * shared buffer _nearby, so a test passed to FirstNearby must not start another such search. Ties
 * between candidates are settled by start coordinate and id, which keeps the prediction
 * independent of where moving ground happens to be.
 */
#include "simulation/MoveLandingProjector.h"

#include "core/VectorExtensions.h"
#include "engine/Rect.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// Compares the start column, then the start row.
bool StartsBefore(const LevelEntity& a, const LevelEntity& b) {
    const Coordinate startA = a.tileObject->startCoordinate;
    const Coordinate startB = b.tileObject->startCoordinate;
    return startA.x != startB.x ? startA.x < startB.x : startA.y < startB.y;
}

// The ground that the entity is leaving, or was thrown back from. The entity can't land there.
const LevelEntity* LandingEntityToIgnore(const LevelEntity& mover) {
    if (!MovementComponentExtensions::IsRecoiling(&mover))
        return MovementComponentExtensions::CurrentLandingEntity(&mover);
    // A recoiling entity bounces off the landing of its last move. That landing may be off the
    // ground, and then nothing is ignored. Without such a move, the ground to which the entity is
    // centred counts.
    const MoveOperationPtr& last = mover.movementComponent->lastMoveOperation;
    if (last && last->type == MoveOperation::Type::Move && last->projectedLanding)
        return last->ProjectedLandingEntity();
    return GroundedComponentExtensions::GroundEntityToCenterTo(&mover, false);
}

// Only ground that moves between waypoints can arrive in time. All other ground is already there, or never will be.
bool MayArrive(const LevelEntity& candidate, const LevelEntity& mover) {
    const GroundComponent* ground = candidate.groundComponent;
    // Ground that isn't ground yet but will be counts too. Destroyed ground and the mover itself
    // don't.
    return ground && &candidate != &mover && !DestroyComponentExtensions::IsDestroyed(&candidate) &&
           (ground->isGround || ground->WillBeGround()) &&
           PositionalMovementComponentExtensions::HasPositionalMovement(&candidate) &&
           &candidate != LandingEntityToIgnore(mover);
}

// The area in which moving ground can still catch the entity. The longer a step takes, the smaller the area.
Rect CatchArea(Vector2 position, float ticksFromNow) {
    // Up to 8 ticks, the lower limit of 4 applies and half the side is 14 / 38, about 0.3684. For
    // 20 ticks it is 14 / 44, about 0.3182.
    const float halfSize = FloatExtensions::Round(14 / (std::max(ticksFromNow * 0.5f, 4.0f) + 34), 4);
    return {position.x - halfSize, position.y - halfSize, 2 * halfSize, 2 * halfSize};
}

} // namespace

MoveLanding MoveLandingProjector::ProjectedLandingForMoveOperation(const MoveOperation& operation) const {
    // A stored landing is kept as it is, so the prediction stays the same throughout the step
    // unless someone clears it.
    if (operation.projectedLanding)
        return *operation.projectedLanding;

    const LevelEntity& mover = *operation.entity;
    const auto duration = static_cast<float>(operation.timeScaledTickDuration);
    if (const auto linked = LinkedLandingForEntity(mover, operation.tileDirection, duration))
        return *linked;

    const LevelEntity* ground = MovementComponentExtensions::CurrentLandingEntity(&mover);
    // Starts from the centre of the ground, not of the entity, so that an entity standing off
    // centre doesn't carry its offset over to the target.
    const Vector2 start = ground ? ground->WorldCenter() : mover.WorldCenter();
    const Vector2 target = start + DirectionExtensions::ToVector2(operation.tileDirection) * MoveOperation::Length;
    return MoveLandingForEntity(mover, VectorExtensions::Round(target, 4), duration);
}

void MoveLandingProjector::ProjectAgainIfOffGround(MoveOperation& operation) const {
    // Leaves a step alone if it already ends on ground or didn't start from any.
    if (operation.ProjectedLandingEntity() || !operation.FromLandingEntity())
        return;
    // Must come first: ProjectedLandingForMoveOperation would otherwise return the stored landing
    // unchanged.
    operation.projectedLanding.reset();
    operation.projectedLanding = ProjectedLandingForMoveOperation(operation);
}

MoveLanding MoveLandingProjector::MoveLandingForEntity(const LevelEntity& entity, Vector2 position,
                                                       float ticksFromNow) const {
    // Ground that is here now wins over ground that is still to arrive. The landing takes the
    // ground's current centre, not the position asked for. The entity itself is ignored, so it
    // can't land on itself.
    if (LevelEntity* ground = GroundEntityAtPosition(position, &entity))
        return {ground->WorldCenter(), ground};
    if (LevelEntity* ground = ArrivingGroundEntity(entity, position, ticksFromNow))
        return {FutureGroundPosition(*ground, ticksFromNow), ground};
    return {position, {}};
}

// Ground that moves as a group keeps its shape, so a step to the neighbouring piece always ends on that piece.
std::optional<MoveLanding> MoveLandingProjector::LinkedLandingForEntity(const LevelEntity& entity, Direction direction,
                                                                        float ticksFromNow) const {
    LevelEntity* ground = MovementComponentExtensions::CurrentLandingEntity(&entity);
    if (!ground || !ground->positionalMovementComponent || DestroyComponentExtensions::IsDestroyed(ground) ||
        !LinkableComponentExtensions::HasLinkedEntity(ground))
        return {};

    // Looks only half the duration ahead: a step of 20 ticks takes the position of the ground in
    // 10.
    const float halfWay = ticksFromNow * 0.5f;
    if (direction == Direction::None)
        return MoveLanding{FutureGroundPosition(*ground, halfWay), ground};

    // Start coordinates are compared instead of current positions, because pieces that began side
    // by side stay so wherever the group is. From a piece that began at (3, 2), a step towards
    // larger x looks for the piece that began at (4, 2).
    const Coordinate wanted = ground->tileObject->startCoordinate.CoordinateInDirection(direction);
    for (LevelEntity* linked : ground->linkableComponent->LinkedEntities()) {
        if (linked->tileObject->startCoordinate == wanted)
            return MoveLanding{FutureGroundPosition(*linked, halfWay), linked};
    }
    // Without a neighbour in that direction, the caller goes on with the general prediction.
    return {};
}

// Of the nearby entities that pass the test, returns the one with the lowest start column, then start row, then id.
template<class Test> LevelEntity* MoveLandingProjector::FirstNearby(float radius, Vector2 position, Test test) const {
    _environment.FindEntitiesWithinRadius(radius, position, _nearby);
    LevelEntity* first = nullptr;
    for (LevelEntity* entity : _nearby) {
        // The list comes sorted by id and StartsBefore is strict, so of two entities with the same
        // start coordinate the lower id stays. The test runs only for an entity that would replace
        // the current first.
        if ((!first || StartsBefore(*entity, *first)) && test(*entity))
            first = entity;
    }
    return first;
}

LevelEntity* MoveLandingProjector::GroundEntityAtPosition(Vector2 position, const LevelEntity* ignoredEntity) const {
    constexpr float Radius = 0.2f;
    return FirstNearby(Radius, position, [ignoredEntity](const LevelEntity& entity) {
        return &entity != ignoredEntity && GroundComponentExtensions::IsGround(&entity) &&
               !DestroyComponentExtensions::IsDestroyed(&entity);
    });
}

LevelEntity* MoveLandingProjector::ArrivingGroundEntity(const LevelEntity& mover, Vector2 position,
                                                        float ticksFromNow) const {
    // Gathers candidates by where they are now. Whether one of them counts is decided by the much
    // smaller area.
    constexpr float Radius = 1.5f;
    const Rect area = CatchArea(position, ticksFromNow);
    return FirstNearby(Radius, position, [&](const LevelEntity& entity) {
        return MayArrive(entity, mover) &&
               (area.Contains(entity.WorldCenter()) || area.Contains(FutureGroundPosition(entity, ticksFromNow)));
    });
}

Vector2 MoveLandingProjector::FutureGroundPosition(const LevelEntity& ground, float ticksFromNow) const {
    // Easing takes precedence over the movement between waypoints. Ground that does neither is
    // expected to stay where it is.
    if (EasingComponentExtensions::IsEasingIntoPosition(&ground))
        return ground.easingComponent->FuturePosition(ticksFromNow);
    const PositionalMovementComponent* movement = ground.positionalMovementComponent;
    if (movement && movement->IsActive())
        return movement->ActivePositionInTicksFromNow(ticksFromNow).position;
    return ground.WorldCenter();
}

} // namespace warren
