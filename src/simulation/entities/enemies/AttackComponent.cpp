/*
 * Runs the attacks of an entity and answers whom it may attack or destroy. AttackInDirection()
 * starts the clock, SyncedUpdate() advances it and switches the destroy sensor on and off, and
 * EndAttack() resets both, whether the time is over or the entity got stuck. The values from the
 * template are saved at creation and restored on pooling, so that an entity that is always
 * dangerous is so again when it is reused. Subclasses change the behaviour through the virtual
 * methods, while the filter in shouldIgnoreAttack applies in front of them.
 */
#include "simulation/entities/enemies/AttackComponent.h"

#include "engine/Record.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/StateHash.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

const Record<AttackComponent>& AttackComponent::Settings() {
    static const Record<AttackComponent> Fields = {
        Component::Settings(),
        {"isAttacking", &AttackComponent::isAttacking},
        {"attacksOnContact", &AttackComponent::attacksOnContact},
        {"attackDurationInTicks", &AttackComponent::attackDurationInTicks},
        {"attackOnTick", &AttackComponent::attackOnTick},
        {"attackOffTick", &AttackComponent::attackOffTick},
        {"attackHitSound", &AttackComponent::attackHitSound},
    };
    return Fields;
}

void AttackComponent::OnCreate() {
    // If several components or colliders match, the last one is kept. If none does, the pointer
    // stays null, which the other methods allow for.
    for (EntityComponent* component : entity->components) {
        if (auto* sensor = ComponentCast<AttackSensor>(*component))
            attackSensor = sensor;
    }
    for (ColliderComponent* collider : entity->colliders) {
        if (collider->Owner().name == "destroySensor")
            destroySensor = collider;
    }

    // Must follow the search for the sensors, because the state of the destroy sensor is read
    // here. Later attacks overwrite these values, so this is the moment to save them.
    _isAttackingByDefault = isAttacking;
    _attacksOnContactByDefault = attacksOnContact;
    _isDestroySensorActiveByDefault = IsDestroySensorActive();
    // A gameplay tick counts as two time-scaled ticks, so an attackOnTick of 5 becomes 10.
    attackDurationInTimeScaledTicks = 2 * attackDurationInTicks;
    attackOnTimeScaledTick = 2 * attackOnTick;
    attackOffTimeScaledTick = 2 * attackOffTick;

    if (entity->groundedComponent)
        entity->groundedComponent->onStuck.AddForever([this] { OnStuck(); });
}

void AttackComponent::OnPool() {
    timeScaledTicksSinceAttack = 0;
    isAttacking = _isAttackingByDefault;
    attacksOnContact = _attacksOnContactByDefault;
    // The sensor may have been left on or off by an attack that was cut short.
    if (destroySensor)
        destroySensor->Owner().SetActive(_isDestroySensorActiveByDefault);
}

void AttackComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!isAttacking)
        return;

    timeScaledTicksSinceAttack += timeScaledTicks;
    if (destroySensor) {
        // The start is included and the end is not: with attackOnTick 3 and attackOffTick 6, the
        // sensor is active from time-scaled tick 6 up to, but not including, 12. If both are
        // equal, the first update switches it off.
        destroySensor->Owner().SetActive(timeScaledTicksSinceAttack >= attackOnTimeScaledTick &&
                                         timeScaledTicksSinceAttack < attackOffTimeScaledTick);
    }
    // Comes after the sensor is set, so that EndAttack() has the last word. With a duration of 10
    // and an off tick of 12, the sensor still goes off at 10.
    if (attackDurationInTimeScaledTicks > 0 && timeScaledTicksSinceAttack >= attackDurationInTimeScaledTicks)
        EndAttack();
}

// --- Choosing targets

bool AttackComponent::ShouldAttackEntity(const LevelEntity& other) const {
    // This method isn't virtual, so the filter also holds for subclasses that replace
    // ShouldAttackEntityDefault().
    return !(shouldIgnoreAttack && shouldIgnoreAttack(other)) && ShouldAttackEntityDefault(other);
}

bool AttackComponent::ShouldAttackEntityDefault(const LevelEntity& other) const {
    // A running attack blocks the start of another one, so an entity that is always attacking
    // never chooses a target here.
    return !isAttacking && &other != entity && other.destroyComponent && !other.destroyComponent->isDestroyed &&
           FlatnessComponentExtensions::IsFlat(entity) == FlatnessComponentExtensions::IsFlat(&other) &&
           !IsTooHard(other) && CanAttack();
}

// Unlike the choice of a target, this also requires the other entity to be solid and asks its
// destroy component for consent. It doesn't look at isAttacking, so it can be asked in advance.
bool AttackComponent::ShouldActiveAttackDestroyEntity(const LevelEntity& other) const {
    if (!CollisionComponentExtensions::IsSolid(&other) ||
        FlatnessComponentExtensions::IsFlat(entity) != FlatnessComponentExtensions::IsFlat(&other) ||
        IsTooHard(other) || !other.destroyComponent || !other.destroyComponent->ShouldDestroyByEntity(*entity) ||
        (shouldIgnoreAttack && shouldIgnoreAttack(other)))
        return false;

    // Spikes and the entities that stand on them don't destroy each other.
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
    // Without ground below the entity there can be no shared spikes, so the earlier tests decide
    // alone.
    return !ground || !ground->groundComponent ||
           ground->groundComponent->GroundedObstacleOfType(ObstacleType::Spikes) != &other;
}

bool AttackComponent::IsQueuedToDestroyEntity(const LevelEntity& other) const {
    // A missing collider or environment counts as not touching, so the sensor can be passed
    // without a check.
    const auto reaches = [this, &other](const ColliderComponent* collider) {
        return collider && other.mainCollider && entity->environment &&
               entity->environment->overlapWorld.AreTouching(collider->Id(), other.mainCollider->Id());
    };
    // The body and the sensor are separate ways to reach the other entity, and one is enough. The
    // rules for destruction are checked only once there is contact.
    return ((attacksOnContact && reaches(entity->mainCollider)) ||
            (IsDestroySensorActive() && reaches(destroySensor))) &&
           ShouldActiveAttackDestroyEntity(other);
}

bool AttackComponent::IsTooHard(const LevelEntity& other) const {
    using namespace MaterialTypeExtensions;
    const TileObject* own = entity->tileObject.get();
    const TileObject* others = other.tileObject.get();
    // Only a strictly harder entity is too hard. One of equal hardness can be destroyed.
    return IsHardnessComparable(own) && IsHardnessComparable(others) && IsHarderThan(others, own);
}

// Ignores the target by default and attacks wherever the entity already faces.
Direction AttackComponent::DirectionForAttack(const LevelEntity&) const {
    return MovementComponentExtensions::FacingDirection(*entity);
}

bool AttackComponent::CanAttack() const {
    return !DestroyComponentExtensions::IsDestroyed(entity);
}

bool AttackComponent::IsReadyOnGround() const {
    const SkeletonAnimationComponent* animation = entity->skeletonAnimationComponent;
    // An entity without a skeleton animation counts as not spawning. The last operand is a
    // pointer, and null means that there is no ground below.
    return !DestroyComponentExtensions::IsDestroyed(entity) && !(animation && animation->isSpawning) &&
           !FreezableComponentExtensions::IsAnimationFrozen(entity) && !entity->isMoving &&
           GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
}

// The active flag of the sensor's object is the only record of this state, so switching the object
// also changes what the entity can destroy, its hash and its description.
bool AttackComponent::IsDestroySensorActive() const {
    return destroySensor && destroySensor->Owner().IsActive();
}

// --- The attack

void AttackComponent::AttackInDirection(Direction direction, LevelEntity*) {
    // Raised first, so listeners still see the state from before the attack.
    onAttackWillStart.Raise();
    isAttacking = true;
    // Needed because IsIdle() is true while the entity isn't attacking. The flag is set
    // beforehand, so that the entity is no longer idle for that reason when it wakes.
    Wake();
    // A call during a running attack starts its time again from 0.
    timeScaledTicksSinceAttack = 0;
    if (entity->movementComponent)
        entity->movementComponent->SetFacingDirection(direction);
}

void AttackComponent::EndAttack() {
    isAttacking = false;
    timeScaledTicksSinceAttack = 0;
    // SyncedUpdate() returns early once isAttacking is false, so nothing else would switch the
    // sensor off.
    if (destroySensor)
        destroySensor->Owner().SetActive(false);
    // Lets the follow system consider the entity again now that the attack is over.
    if (entity->followComponent && entity->environment)
        entity->environment->followSystem->QueueFollowerForUpdate(*entity);
}

void AttackComponent::OnStuck() {
    // Has to be tested before EndAttack() clears the flag. Only an attack that was interrupted
    // leads to the cooldown here.
    if (!isAttacking)
        return;
    EndAttack();
    if (entity->cooldownComponent)
        entity->cooldownComponent->Cooldown();
}

// --- State for replays

int32_t AttackComponent::StateHash() const {
    // Starts as 0 or 1, and each active sensor is mixed in. The extra 1 makes an active sensor
    // count even if its position hashes to 0. For example, an attack whose only active sensor has
    // the position hash 6 gives 1 ^ 1 ^ 6 = 6.
    int32_t hash = isAttacking;
    if (attackSensor && attackSensor->Owner().IsActive())
        hash ^= 1 ^ RoundedPositionHash(PositionOf(attackSensor->Owner()));
    if (IsDestroySensorActive())
        hash ^= 1 ^ RoundedPositionHash(PositionOf(destroySensor->Owner()));
    return hash;
}

// Lists the same state that goes into StateHash(), under the same conditions, so that differing
// hashes can be traced to a value. Keep the two in step.
std::string AttackComponent::StateDescription() const {
    const auto describe = [](std::string_view name, const Component& sensor) {
        return " [" + std::string(name) + " position: " + VectorExtensions::Description(PositionOf(sensor.Owner())) +
               "]";
    };
    std::string description = std::string("isAttacking: ") + (isAttacking ? "True" : "False");
    if (attackSensor && attackSensor->Owner().IsActive())
        description += describe("attackSensor", *attackSensor);
    if (IsDestroySensorActive())
        description += describe("destroySensor", *destroySensor);
    return description;
}

void AttackComponentExtensions::PlayAttackHitSoundIfNeeded(const LevelEntity* entity) {
    // Null and entities that can't attack are accepted and stay silent.
    if (entity && entity->attackComponent)
        Cues::PlaySound(*entity, entity->attackComponent->attackHitSound);
}

} // namespace warren
