/*
 * Keeps a follower's target and path, and prices cells for the path search. PopulatePath() runs
 * the search, which asks back through CostForCoordinate(); answers that fit the table are kept in
 * _costs, so that WasQueriedOnPath() can later tell whether a changed cell matters.
 * StartFollowing() expects entityToFollow to be set and listens to that entity's moves, and
 * StopFollowing() undoes both. MoveAlongPath() queues the first step of the path. The end of
 * spawning and the start of a round put the follower in the follow system's update queue.
 */
#include "simulation/entities/enemies/FollowComponent.h"

#include "engine/Record.h"
#include "level/GameState.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/enemies/FollowCostComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <cstdlib>

namespace warren {

const Record<FollowComponent>& FollowComponent::Settings() {
    static const Record<FollowComponent> Fields = {
        Component::Settings(),
        {"beginFollowSound", &FollowComponent::beginFollowSound},
        {"displayCosts", &FollowComponent::displayCosts},
    };
    return Fields;
}

void FollowComponent::OnCreate() {
    // _costs starts out as zeros, which would read as known, free cells. Clearing fills it with
    // -1, the mark for a cell that no search has asked for.
    ClearPath();
    for (EntityComponent* component : entity->components) {
        if (auto* sensor = ComponentCast<FollowSensor>(*component))
            followSensor = sensor;
    }
    entity->skeletonAnimationComponent->onSpawnComplete.AddForever([this] { QueueForUpdate(); });
}

void FollowComponent::OnPool() {
    queuedEntityToFollow = {};
    StopFollowing();
}

void FollowComponent::OnEnvironmentDidAdd(LevelEnvironment& environment) {
    environment.followSystem->TrackFollower(*this);
}

void FollowComponent::OnEnvironmentWillRemove(LevelEnvironment& environment) {
    environment.followSystem->UntrackFollower(*this);
}

void FollowComponent::QueueForUpdate() {
    if (entity->environment)
        entity->environment->followSystem->QueueFollowerForUpdate(*entity);
}

// --- Choosing a target

bool FollowComponent::ShouldUseAI() const {
    return entity->environment->gameState->ShouldUseAI() && !DestroyComponentExtensions::IsDestroyed(entity) &&
           !FreezableComponentExtensions::IsAnimationFrozen(entity) &&
           !entity->movementComponent->CurrentMoveOperation();
}

// The sensor's collider must touch the other's main collider at this moment, so an entity that was
// detected earlier but has since left the sensor fails. followSensor must have been found in
// OnCreate().
bool FollowComponent::ShouldFollow(const LevelEntity& other) const {
    return entity->characterComponent && other.characterComponent && other.mainCollider &&
           !DestroyComponentExtensions::IsDestroyed(&other) && entity->charmableComponent->IsEnemy(&other) &&
           entity->environment->overlapWorld.AreTouching(followSensor->mainCollider->Id(), other.mainCollider->Id());
}

void FollowComponent::StartFollowing() {
    if (!isFollowing)
        Cues::PlaySound(*entity, beginFollowSound);
    isFollowing = true;

    LevelEntity* target = entityToFollow.Get();
    // With the same target, the existing subscription stays. With a new one, the old subscription
    // ends first, so that moves of the former target no longer reach OnFollowedEntityWillMove().
    if (target == _watchedEntity.Get())
        return;
    _watchedEntity = target;
    _watchedMoves.End();
    if (target->movementComponent) {
        _watchedMoves = target->movementComponent->onMoveOperationWillStart.Add(
            [this](const MoveOperation& operation) { OnFollowedEntityWillMove(operation); });
    }
}

void FollowComponent::StopFollowing() {
    ClearPath();
    isFollowing = false;
    _watchedMoves.End();
    _watchedEntity = {};
    entityToFollow = {};
}

// --- The path

std::optional<Coordinate> FollowComponent::PathStartCoordinate() const {
    return HasPath() ? std::optional(_path.front().coordinate) : std::nullopt;
}

std::optional<Coordinate> FollowComponent::PathEndCoordinate() const {
    return HasPath() ? std::optional(_path.back().coordinate) : std::nullopt;
}

void FollowComponent::PopulatePath(Coordinate start, Coordinate end) {
    ClearPath();
    // Must be set before the search, because each cost is stored relative to it while FindPath()
    // runs.
    _searchStart = start;
    _pathfinder.FindPath(start, end, _path);
}

void FollowComponent::ClearPath() {
    _path.clear();
    _costs.fill(UnknownCost);
}

// An empty path doesn't count as blocked, so callers need HasPath() to tell a missing path from a
// free one. A path of two cells has just the follower's cell and the target's, so costs are left
// out: it's blocked once the target's nearest cell is no longer the last one.
bool FollowComponent::IsPathBlocked() const {
    if (_path.empty())
        return false;
    if (_path.size() == 2)
        return _path.back().coordinate != NearestCoordinate(entityToFollow.Get());
    return std::ranges::any_of(_path, [](const PathfinderNode& node) { return node.gCost >= BlockedNodeCost; });
}

bool FollowComponent::WasQueriedOnPath(Coordinate coordinate) const {
    return KnownCost(coordinate) != UnknownCost;
}

int32_t FollowComponent::KnownCost(Coordinate coordinate) const {
    const auto place = CostIndexOf(coordinate);
    return place ? _costs[*place] : UnknownCost;
}

std::optional<size_t> FollowComponent::CostIndexOf(Coordinate coordinate) const {
    // Shifts the offset from the start by 5, so that -5 to 5 becomes 0 to 10. For a start at (10,
    // 10), the cell (12, 9) gives (7, 4) and the index 4 * 11 + 7 = 51; the start itself gets 60.
    const Coordinate place = coordinate - _searchStart + Coordinate(Reach, Reach);
    if (place.x < 0 || place.x >= Width || place.y < 0 || place.y >= Width)
        return {};
    return static_cast<size_t>(place.y * Width + place.x);
}

// --- Costs of cells

bool FollowComponent::CanWalkToCoordinate(const Pathfinder&, Coordinate coordinate) {
    return IsInReach(coordinate);
}

// Measured from the cell where the follower is now, not from the start of the search. After a
// move, a cell in reach can lie outside the table, which is why CostForCoordinate() checks the
// index before it stores a cost.
bool FollowComponent::IsInReach(Coordinate coordinate) const {
    const Coordinate way = coordinate - *NearestCoordinate(entity);
    return std::abs(way.x) <= Reach && std::abs(way.y) <= Reach;
}

// Costs don't change during a search, so each cell is calculated only once.
int32_t FollowComponent::CostForCoordinate(const Pathfinder&, Coordinate coordinate) {
    const int32_t known = KnownCost(coordinate);
    return known != UnknownCost ? known : CostForCoordinate(coordinate);
}

int32_t FollowComponent::CostForCoordinate(Coordinate coordinate) {
    if (!IsInReach(coordinate))
        return BlockedNodeCost;
    const int32_t cost = CalculateCost(coordinate);
    if (const auto place = CostIndexOf(coordinate))
        _costs[*place] = cost;
    return cost;
}

int32_t FollowComponent::CurrentCost(Coordinate coordinate) {
    return IsInReach(coordinate) ? CalculateCost(coordinate) : BlockedNodeCost;
}

// Adds up the costs of the entities that overlap a circle of radius 0.25 in the middle of the
// cell. If the only cost there is 20 and the cell leads away from the target, the result is 20 +
// 10 = 30.
int32_t FollowComponent::CalculateCost(Coordinate coordinate) {
    constexpr float Radius = 0.25f;
    const Vector2 center = LevelEnvironment::CenterForCoordinate(coordinate);
    const LevelEntity* ownGround = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
    int32_t cost = 0;
    bool hasGround = false;
    const LevelEnvironment& environment = *entity->environment;
    environment.overlapWorld.FindOverlapping(Shape::Circle(center, Radius), _collidersOnCell, ColliderLayer::BodyMask);
    for (const ColliderId collider : _collidersOnCell) {
        const LevelEntity* other = environment.GetEntity(collider);
        // The follower's own ground doesn't count as ground here, nor does ground that moves
        // elsewhere. Both still add their own cost below.
        if (other != ownGround && GroundComponentExtensions::IsGround(other) &&
            (!other->isMoving || other->IsMovingTowards(center)))
            hasGround = true;
        cost += CostForEntity(*other);
    }
    if (!hasGround)
        return 2 * BlockedNodeCost;
    // Landings of other movers block just the cells next to the follower; a cell farther away
    // keeps its normal cost.
    if (NearestCoordinate(entity)->IsAdjacent(coordinate) && IsOtherMoverProjectedCoordinate(coordinate))
        return BlockedNodeCost;
    return cost + CalculateExtraCost(coordinate);
}

int32_t FollowComponent::CostForEntity(const LevelEntity& other) const {
    return other.followCostComponent ? other.followCostComponent->CurrentCost(*entity) : 0;
}

// Adds a little to the cost of cells that lead away from the target. If the target is a follower, too, also adds to the
// cost of the cell from which this entity has just come. Otherwise the two could step back and forth forever.
int32_t FollowComponent::CalculateExtraCost(Coordinate coordinate) const {
    const LevelEntity* target = entityToFollow.Get();
    if (!target)
        return 0;
    int32_t cost = 0;
    if (target->DistanceTo(LevelEnvironment::CenterForCoordinate(coordinate)) > target->DistanceTo(*entity))
        cost += AwayFromFollowerAddedNodeCost;
    const MoveOperationPtr& lastMove = entity->movementComponent->lastMoveOperation;
    if (target->followComponent && lastMove && lastMove->fromLanding &&
        LevelEnvironment::CoordinateAt(lastMove->fromLanding->position) == coordinate)
        cost += LastMoveFromTileAddedNodeCost;
    return cost;
}

bool FollowComponent::IsOtherMoverProjectedCoordinate(Coordinate coordinate) const {
    const LevelEnvironment& environment = *entity->environment;
    return std::ranges::any_of(environment.Movers(), [&](const LevelEntity* other) {
        if (other == entity || !MovementComponentExtensions::IsMovementComponentEnabled(other))
            return false;
        // A queued move comes after the current one, so its landing is where the mover ends up.
        const MoveOperation* step = MovementComponentExtensions::QueuedMoveOperation(other);
        if (!step)
            step = MovementComponentExtensions::CurrentMoveOperation(other);
        return step &&
               LevelEnvironment::CoordinateAt(
                   environment.moveLandingProjector->ProjectedLandingForMoveOperation(*step).position) == coordinate;
    });
}

// --- Acting

bool FollowComponent::IsBusy() const {
    return entity->attackComponent->isAttacking || CooldownComponentExtensions::IsCoolingDown(entity);
}

void FollowComponent::RotateTo(Direction direction) {
    if (direction == Direction::None || direction == entity->movementComponent->FacingDirection())
        return;
    entity->movementComponent->SetFacingDirection(direction);
    // Read after the turn, because a listener to the turn can start an attack, as the goat's
    // sensor check may. The idle animation would then replace the attack animation.
    if (!entity->attackComponent->isAttacking)
        entity->skeletonAnimationComponent->PlayIdleAnimation();
}

void FollowComponent::MoveAlongPath() {
    // The path must have at least two cells. If the follower has left the first one, nothing is
    // queued, because the direction would be taken from the wrong cell.
    if (NearestCoordinate(entity) == _path[0].coordinate) {
        MovementComponentExtensions::QueueMoveByEntity(
            *entity, _path[0].coordinate.DirectionTowards(_path[1].coordinate), entity);
    }
}

} // namespace warren
