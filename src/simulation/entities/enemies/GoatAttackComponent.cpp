/*
 * Runs the goat's ram attack: a wind-up, a short phase in which it hits, and a stun if an obstacle
 * stops it. OnUnpooled() derives the phases from the tile's speed, and PlaceSensors() puts the
 * attack and destroy sensors ahead of the goat in its facing direction. SyncedUpdate() leaves the
 * progress of the attack to AttackComponent and looks for obstacles once the stun check is due. A
 * stun holds the attack open until its own timer runs out, then a cooldown follows. EndAttack()
 * clears the stun along with the attack.
 */
#include "simulation/entities/enemies/GoatAttackComponent.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/StateHash.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

// The phases of an attack, in gameplay ticks since its start.
struct Timings {
    int duration;
    int on; // first tick in which the ram hits
    int off;
    int stunCheck;
};

constexpr Timings NormalTimings = {38, 20, 22, 18};

// Each speed keeps the order stunCheck, on, off, duration: at speed 1 that's 22, 25, 28, 48.
// Speeds other than 1 and 3 get the normal timings.
constexpr Timings TimingsOf(int speed) {
    switch (speed) {
    case 1:
        return {48, 25, 28, 22};
    case 3:
        return {24, 13, 14, 11};
    default:
        return NormalTimings;
    }
}

} // namespace

const Record<GoatAttackComponent>& GoatAttackComponent::Settings() {
    static const Record<GoatAttackComponent> Fields = {
        AttackComponent::Settings(),
        {"stunDurationInTicks", &GoatAttackComponent::stunDurationInTicks},
    };
    return Fields;
}

void GoatAttackComponent::OnCreate() {
    AttackComponent::OnCreate();
    // A move that starts during an attack ends it, and with it a stun, because isAttacking stays
    // set while the goat is stunned.
    entity->movementComponent->onMoveOperationWillStart.AddForever([this](MoveOperation&) {
        if (isAttacking)
            EndAttack();
    });
}

void GoatAttackComponent::OnPool() {
    AttackComponent::OnPool();
    _isStunned = false;
    _timeScaledTicksSinceStun = 0;
}

void GoatAttackComponent::OnUnpooled() {
    AttackComponent::OnUnpooled();
    const Timings timings = TimingsOf(entity->tileObject->Speed());
    // Time-scaled ticks are counted at two per gameplay tick: the normal duration of 38 becomes
    // 76, and the hit phase from 20 to 22 becomes 40 to 44.
    attackDurationInTimeScaledTicks = 2 * timings.duration;
    attackOnTimeScaledTick = 2 * timings.on;
    attackOffTimeScaledTick = 2 * timings.off;
    _stunCheckTimeScaledTick = 2 * timings.stunCheck;

    // Until spawning is complete, the sensor's object stays inactive, and OnRoundStart() turns it
    // on.
    attackSensor->Owner().SetActive(entity->environment && entity->environment->IsSpawnComplete());
    PlaceSensors(entity->StartDirection());
    entity->movementComponent->onFacingDirectionChanged.AddForever([this](Direction direction) {
        PlaceSensors(direction);
        attackSensor->CheckTriggers();
    });
}

void GoatAttackComponent::OnRoundStart() {
    attackSensor->Owner().SetActive(true);
}

void GoatAttackComponent::PlaceSensors(Direction direction) {
    const Vector2 ahead = DirectionExtensions::ToVector2(direction);
    for (ColliderComponent* sensor : {attackSensor->mainCollider, destroySensor}) {
        sensor->Owner().SetLocalPosition({ahead.x, ahead.y, 0});
        // Brings the collider to its object's new place at once, so that a contact check right
        // after the turn doesn't use the former one.
        sensor->UpdatePosition();
    }
}

bool GoatAttackComponent::ShouldAttackEntityDefault(const LevelEntity& other) const {
    return other.GetObstacleType() != ObstacleType::Projectile && entity->charmableComponent->IsEnemy(&other) &&
           AttackComponent::ShouldAttackEntityDefault(other);
}

bool GoatAttackComponent::CanAttack() const {
    return IsReadyOnGround() && !entity->groundedComponent->IsAttemptingToUnstick();
}

void GoatAttackComponent::AttackInDirection(Direction direction, LevelEntity* triggerer) {
    if (direction == Direction::None) {
        LogWarning(*this, "Attacking in Direction.None");
        return;
    }
    AttackComponent::AttackInDirection(direction, triggerer);
    const auto animation =
        EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "attack", false, direction);
    if (animation)
        animation->timeScale = 2.0f * NormalTimings.duration / static_cast<float>(attackDurationInTimeScaledTicks);
}

void GoatAttackComponent::SyncedUpdate(int gameplayTick, int timeScaledTicks) {
    // While the goat is stunned, the base update is skipped, so the attack makes no progress
    // there. With a stun of 30 ticks, the goat recovers once 60 time-scaled ticks have added up.
    if (_isStunned) {
        _timeScaledTicksSinceStun += timeScaledTicks;
        if (_timeScaledTicksSinceStun >= 2 * stunDurationInTicks) {
            EndAttack();
            entity->cooldownComponent->Cooldown();
        }
        return;
    }
    AttackComponent::SyncedUpdate(gameplayTick, timeScaledTicks);
    // Checked on each update from this tick on, so an obstacle that appears after the first check
    // can still stun. At normal speed the checks begin at 36, before the ram hits at 40.
    if (isAttacking && timeScaledTicksSinceAttack >= _stunCheckTimeScaledTick)
        StunIfBlocked();
}

void GoatAttackComponent::EndAttack() {
    AttackComponent::EndAttack();
    _isStunned = false;
    _timeScaledTicksSinceStun = 0;
    // A frozen or sinking goat keeps its current animation.
    if (entity->skeletonAnimationComponent && !FreezableComponentExtensions::IsAnimationFrozen(entity) &&
        !SinkableComponentExtensions::IsSinking(entity))
        entity->skeletonAnimationComponent->PlayIdleAnimation();
}

void GoatAttackComponent::StunIfBlocked() {
    const LevelEntity* blocker = EntityCausingStun();
    if (!blocker)
        return;

    _isStunned = true;
    EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "attack_stun", false,
                                                    entity->movementComponent->FacingDirection());
    if (blocker->wallShieldComponent)
        blocker->wallShieldComponent->AnimateHit();
    constexpr MaterialType Horns = MaterialType::Metal;
    entity->environment->collisionSystem->OnMaterialCollision(*entity, PositionOf(destroySensor->Owner()),
                                                              blocker->tileObject->materialType, Horns);
}

// Returns the shield that stops the goat, if there is any, otherwise the last obstacle found.
LevelEntity* GoatAttackComponent::EntityCausingStun() {
    if (LevelEntity* shield = ShieldComponentExtensions::GetCurrentShield(entity))
        return shield;

    LevelEntity* blocker = nullptr;
    entity->environment->FindEntitiesWithinRadius(destroySensor->radius, PositionOf(destroySensor->Owner()),
                                                  _entitiesAhead);
    for (LevelEntity* other : _entitiesAhead) {
        // Ground, flat, destroyed and non-solid entities don't stop the ram, and neither does one
        // that the goat would destroy. If all are skipped, blocker stays null and no stun follows.
        if (GroundComponentExtensions::IsGround(other) || FlatnessComponentExtensions::IsFlat(other) ||
            DestroyComponentExtensions::IsDestroyed(other) || !CollisionComponentExtensions::IsSolid(other) ||
            (other->destroyComponent && other->destroyComponent->ShouldDestroyByEntity(*entity)))
            continue;
        blocker = other;
        if (other->wallShieldComponent)
            break;
    }
    return blocker;
}

} // namespace warren
