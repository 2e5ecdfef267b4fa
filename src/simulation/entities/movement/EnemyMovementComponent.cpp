/*
 * Decides which steps an enemy may take and what it does after them. ShouldRunMoveOperation()
 * checks stuck ground, pushes by others and the landing place; MoveOperationDidComplete() answers
 * a recoil with a counterattack or a pause. The step duration is derived from the tile object's
 * speed at each unpooling, and OnAnimationStart() fits the run animation to it.
 */
#include "simulation/entities/movement/EnemyMovementComponent.h"

#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/SnowmanAttackComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"

namespace warren {

namespace {

constexpr int DefaultMoveDurationInTicks = 24;

// Whether the distance can be crossed in one step. Linked ground may have been separated since the step was planned.
bool IsWithinReach(const LevelEntity& from, const LevelEntity& to) {
    return VectorExtensions::DistanceTo(from.WorldCenter(), to.WorldCenter()) <= MoveOperation::Reach;
}

} // namespace

const Record<EnemyMovementComponent>& EnemyMovementComponent::Settings() {
    static const Record<EnemyMovementComponent> Fields = {
        CharacterMovementComponent::Settings(),
        {"attacksOnRecoil", &EnemyMovementComponent::attacksOnRecoil},
    };
    return Fields;
}

void EnemyMovementComponent::OnFirstUnpooled() {
    // The listener isn't removed, so adding it at each unpooling would make it run several times
    // per animation.
    if (entity->skeletonAnimationComponent)
        entity->skeletonAnimationComponent->State().onStart.AddForever(
            [this](TrackEntry& entry) { OnAnimationStart(entry); });
}

void EnemyMovementComponent::OnUnpooled() {
    CharacterMovementComponent::OnUnpooled();
    moveDurationInTicks = GetMoveDurationInTicks();
}

int EnemyMovementComponent::GetMoveDurationInTicks() const {
    switch (entity->tileObject->Speed()) {
    case 1:
        return 32;
    case 3:
        return 16;
    default:
        return DefaultMoveDurationInTicks;
    }
}

// Plays the "run" animation at a speed that fits the duration of the enemy's steps.
void EnemyMovementComponent::OnAnimationStart(TrackEntry& entry) const {
    // At speed 1 the factor is 24 / 32 = 0.75, and at speed 3 it is 24 / 16 = 1.5. The prefix test
    // also matches longer names that begin with "run".
    if (entry.Name().starts_with("run"))
        entry.timeScale = static_cast<float>(DefaultMoveDurationInTicks) / static_cast<float>(moveDurationInTicks);
}

// Only frozen enemies may finish a step early: a block of ice that is pushed again slides on immediately.
bool EnemyMovementComponent::ShouldRushCurrentMoveOperation() {
    return FreezableComponentExtensions::IsAnimationFrozen(entity) &&
           CharacterMovementComponent::ShouldRushCurrentMoveOperation();
}

bool EnemyMovementComponent::ShouldRunMoveOperation(const MoveOperation& operation) const {
    const GroundedComponent& grounded = *entity->groundedComponent;
    // A charging snowman skips the checks below. Stuck ground lets it go while the charge count is
    // 0, and holds it after that.
    if (SnowmanAttackComponentExtensions::IsCharging(entity)) {
        // The cast relies on IsCharging() being true only for entities whose attack component is a
        // SnowmanAttackComponent.
        const auto* attack = static_cast<const SnowmanAttackComponent*>(entity->attackComponent);
        return !grounded.isStuck || attack->ChargeCount() == 0;
    }
    if (grounded.isStuck && !grounded.CanUnstick())
        return false;

    const LevelEntity* ground = MovementComponentExtensions::CurrentLandingEntity(entity);
    // Slips and recoils aren't held back by missing ground, and neither is a step from ground with
    // a hole.
    if (operation.type != MoveOperation::Type::Move || GroundComponentExtensions::ContainsHole(ground))
        return true;
    // For a push the landing place isn't checked, so this method lets an enemy be pushed off the
    // ground.
    if (operation.mover && operation.mover != entity)
        return !IsHeldByCharm(*operation.mover);

    // An enemy never walks off the ground by itself.
    const LevelEntity* landing = operation.ProjectedLandingEntity();
    return landing && (!ground || IsWithinReach(*ground, *landing)) &&
           CharacterMovementComponent::ShouldRunMoveOperation(operation);
}

bool EnemyMovementComponent::IsHeldByCharm(const LevelEntity& mover) const {
    // The charm holds the enemy only while it is also stuck, and only against movers with a
    // character component.
    return mover.characterComponent && entity->charmableComponent && entity->charmableComponent->isAffected &&
           entity->groundedComponent->isStuck;
}

void EnemyMovementComponent::MoveOperationDidComplete(MoveOperation& operation) {
    CharacterMovementComponent::MoveOperationDidComplete(operation);
    // A frozen enemy, one that slips on and one without ground to centre to neither attack nor
    // pause.
    if (FreezableComponentExtensions::IsAnimationFrozen(entity) || operation.ShouldSlipOnComplete() ||
        !GroundedComponentExtensions::GroundEntityToCenterTo(entity, false))
        return;

    const bool isRecoil = operation.type == MoveOperation::Type::Recoil;
    // A recoil leads to a counterattack or a pause, not both. A slip leads to a pause, and an
    // ordinary move to neither.
    if (isRecoil && operation.mover && ShouldHitBack(*operation.mover))
        entity->attackComponent->AttackInDirection(entity->attackComponent->DirectionForAttack(*operation.mover));
    else if (entity->cooldownComponent && (isRecoil || operation.type == MoveOperation::Type::Slip))
        entity->cooldownComponent->Cooldown();
}

bool EnemyMovementComponent::ShouldHitBack(const LevelEntity& other) const {
    if (!attacksOnRecoil || !entity->attackComponent || !entity->attackComponent->CanAttack())
        return false;
    // An enemy without a charmable component of its own doesn't hit back at an entity that has
    // one.
    if (other.charmableComponent && !(entity->charmableComponent && entity->charmableComponent->IsEnemy(&other)))
        return false;
    return other.destroyComponent && other.destroyComponent->IsEnabled() &&
           other.destroyComponent->ShouldDestroyByEntity(*entity);
}

} // namespace warren
