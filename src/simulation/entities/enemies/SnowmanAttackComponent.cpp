/*
 * Runs the snowman's attack in two phases: a wind-up animation, then a charge made of single
 * moves, one per tile. AttackInDirection() starts the wind-up, SyncedUpdate() queues the first
 * move when the wind-up is over, and each completed move leads to the next through
 * DidChargeTile(). After the last tile, crushing is switched off and the cooldown starts. The
 * follow component supplies the target, the path and the cell costs by which targets are chosen.
 */
#include "simulation/entities/enemies/SnowmanAttackComponent.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/enemies/SnowmanFollowComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <cstdlib>

namespace warren {

namespace {

constexpr int DefaultPreAttackDurationInTicks = 20;

constexpr int PreAttackDurationInTicks(int speed) {
    return speed == 1 ? 28 : speed == 3 ? 12 : DefaultPreAttackDurationInTicks;
}

constexpr int ChargeDurationInTicks(int speed) {
    return speed == 1 ? 8 : speed == 3 ? 5 : 6;
}

// Only the steps of a charge have no animation name.
bool IsStepOfCharge(const MoveOperation& operation) {
    return operation.baseAnimationName.empty();
}

} // namespace

const Record<SnowmanAttackComponent>& SnowmanAttackComponent::Settings() {
    static const Record<SnowmanAttackComponent> Fields = {
        AttackComponent::Settings(),
        {"chargeTileDistance", &SnowmanAttackComponent::chargeTileDistance},
    };
    return Fields;
}

void SnowmanAttackComponent::OnCreate() {
    AttackComponent::OnCreate();
    // Later code uses _follow without a null check, so the entity must have a
    // SnowmanFollowComponent.
    _follow = ComponentCast<SnowmanFollowComponent>(*entity->followComponent);

    MovementComponent& movement = *entity->movementComponent;
    // A move that isn't part of the charge interrupts the attack, whether it starts during the
    // wind-up or between two tiles.
    movement.onMoveOperationWillStart.AddForever([this](const MoveOperation& operation) {
        if (isAttacking && !IsStepOfCharge(operation))
            EndAttack();
    });
    movement.onMoveOperationDidComplete.AddForever([this](const MoveOperation& operation) {
        if (isAttacking && IsStepOfCharge(operation))
            DidChargeTile(operation.tileDirection);
    });
}

void SnowmanAttackComponent::OnPool() {
    AttackComponent::OnPool();
    _triggerer = {};
    _chargeCount = 0;
    _disablesCrushNextFrame = false;
}

void SnowmanAttackComponent::OnUnpooled() {
    AttackComponent::OnUnpooled();
    const int speed = entity->tileObject->Speed();
    // The tables are in ticks, and the factor of 2 converts them to time-scaled ticks. At speed 1
    // with three tiles, the wind-up takes 2 * 28 = 56 and each tile 2 * 8 = 16, so the whole
    // attack takes 56 + 16 * 3 = 104.
    _preAttackDurationInTimeScaledTicks = 2 * PreAttackDurationInTicks(speed);
    _chargeDurationInTimeScaledTicks = 2 * ChargeDurationInTicks(speed);
    attackDurationInTimeScaledTicks =
        _preAttackDurationInTimeScaledTicks + _chargeDurationInTimeScaledTicks * chargeTileDistance;

    // Until the spawn is complete, the sensor stays off and OnRoundStart() switches it on. A
    // snowman that is unpooled later gets an active sensor at once.
    attackSensor->Owner().SetActive(entity->environment && entity->environment->IsSpawnComplete());
}

void SnowmanAttackComponent::OnRoundStart() {
    attackSensor->Owner().SetActive(true);
}

// --- Choosing targets

bool SnowmanAttackComponent::ShouldAttackEntityDefault(const LevelEntity& other) const {
    const LevelEntity* target = _follow->entityToFollow.Get();
    // A path without a target is enough to go on, because something that blocks the path may still
    // be attacked.
    if (!target && !_follow->HasPath())
        return false;
    if (!AttackComponent::ShouldAttackEntityDefault(other) || other.GetObstacleType() == ObstacleType::Projectile)
        return false;
    if (IsBlockingPath(other))
        return true;
    // The clear line is measured to the followed target, even if `other` is a different enemy.
    return target && entity->charmableComponent->IsEnemy(&other) && HasClearLineTo(*target);
}

bool SnowmanAttackComponent::IsBlockingPath(const LevelEntity& other) const {
    const auto path = _follow->CurrentPath();
    // path[1] is the next cell. A path of two cells has nothing between the snowman and its
    // target, so nothing can block it.
    return path.size() >= 3 && path[1].coordinate == NearestCoordinate(&other) &&
           _follow->IsDestroyableBlockingEntity(other);
}

bool SnowmanAttackComponent::HasClearLineTo(const LevelEntity& target) const {
    const Coordinate start = *NearestCoordinate(entity);
    const Coordinate end = *NearestCoordinate(&target);
    // From (2, 3) to (5, 3), the way is (3, 0) and the distance 3, so the loop below checks (3, 3)
    // and (4, 3), but neither end. A way of (2, 1) isn't straight and is refused, as is one longer
    // than the sensor's radius.
    const Coordinate way = end - start;
    const int distance = std::max(std::abs(way.x), std::abs(way.y));
    if ((way.x != 0 && way.y != 0) || static_cast<float>(distance) > attackSensor->mainCollider->radius)
        return false;

    const Direction direction = start.DirectionTowards(end);
    // If both are on the same cell, the distance is 0 and the loop is skipped, so the line counts
    // as clear.
    for (Coordinate between = start.CoordinateInDirection(direction); distance > 0 && between != end;
         between = between.CoordinateInDirection(direction)) {
        if (_follow->CurrentCost(between) >= FollowComponent::BlockedNodeCost)
            return false;
    }
    return true;
}

Direction SnowmanAttackComponent::DirectionForAttack(const LevelEntity& other) const {
    return entity->DirectionTowards(other);
}

bool SnowmanAttackComponent::CanAttack() const {
    return IsReadyOnGround();
}

// --- The charge

bool SnowmanAttackComponent::IsCharging() const {
    // isAttacking alone isn't enough, since it is also true during the wind-up, when the snowman
    // stands still.
    return isAttacking && entity->isMoving;
}

void SnowmanAttackComponent::AttackInDirection(Direction direction, LevelEntity* triggerer) {
    if (direction == Direction::None) {
        LogWarning(*this, "Attacking in Direction.None");
        return;
    }
    AttackComponent::AttackInDirection(direction, triggerer);
    _triggerer = triggerer;
    _chargeCount = 0;
    const auto animation =
        EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "attack", false, direction);
    // Stretches the animation to fit the wind-up. At speed 1 the scale is 40 / 56, about 0.71; at
    // speed 3 it is 40 / 24, about 1.67; with the default duration it is 1.
    if (animation)
        animation->timeScale =
            2.0f * DefaultPreAttackDurationInTicks / static_cast<float>(_preAttackDurationInTimeScaledTicks);
}

void SnowmanAttackComponent::SyncedUpdate(int gameplayTick, int timeScaledTicks) {
    AttackComponent::SyncedUpdate(gameplayTick, timeScaledTicks);
    // The check of isMoving prevents a second move from being queued during a step. If Charge()
    // gets no move, the next update tries again as long as the attack lasts.
    if (isAttacking && timeScaledTicksSinceAttack >= _preAttackDurationInTimeScaledTicks && !entity->isMoving)
        Charge(entity->movementComponent->FacingDirection());
    if (std::exchange(_disablesCrushNextFrame, false))
        entity->collisionComponent->isCrushEnabled = false;
}

void SnowmanAttackComponent::Charge(Direction direction) {
    // The triggerer can be null, for example when SnowmanFollowComponent starts the attack without
    // one. The snowman then counts as the cause of its own move.
    LevelEntity* triggerer = _triggerer.Get();
    MoveOperation* step =
        MovementComponentExtensions::QueueMoveByEntity(*entity, direction, triggerer ? triggerer : entity);
    if (!step)
        return;

    // Crushing is enabled only once a move is queued, so a refused move leaves it unchanged.
    entity->collisionComponent->isCrushEnabled = true;
    // The empty name marks the move as a step of the charge. It must be set before the move
    // starts, or the handler from OnCreate() would end the attack.
    step->baseAnimationName = {};
    step->timeScaledTickDuration = _chargeDurationInTimeScaledTicks;
}

void SnowmanAttackComponent::DidChargeTile(Direction direction) {
    // The count includes the tile just completed. With a distance of 3, the first two tiles each
    // queue another move and the third ends the charge.
    if (++_chargeCount < chargeTileDistance) {
        Charge(direction);
        return;
    }
    _chargeCount = 0;
    DisableCrushNextFrame();
    entity->cooldownComponent->Cooldown();
}

void SnowmanAttackComponent::DisableCrushNextFrame() {
    _disablesCrushNextFrame = true;
    // The flag takes effect in SyncedUpdate(), so the component must be awake for it. IsIdle()
    // stays false until the flag is cleared.
    Wake();
}

bool SnowmanAttackComponentExtensions::IsCharging(const LevelEntity* entity) {
    // Null, an entity without an attack component and one with another kind of attack all give
    // false.
    const auto* attack =
        entity && entity->attackComponent ? ComponentCast<SnowmanAttackComponent>(*entity->attackComponent) : nullptr;
    return attack && attack->IsCharging();
}

} // namespace warren
