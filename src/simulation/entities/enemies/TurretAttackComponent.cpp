/*
 * Carries one attack from aiming to the shot and back to turning. AttackInDirection() turns the
 * turret and halts it, SyncedUpdate() waits for the attack's tick and fires, and EndAttack() lets
 * a switched-on turret turn again. The flag _hasShot blocks further shots until EndAttack() or
 * OnPool() resets it.
 */
#include "simulation/entities/enemies/TurretAttackComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/destruction/ProjectileShooterComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

const Record<TurretAttackComponent>& TurretAttackComponent::Settings() {
    static const Record<TurretAttackComponent> Fields = {
        AttackComponent::Settings(),
        {"shootSound", &TurretAttackComponent::shootSound},
    };
    return Fields;
}

void TurretAttackComponent::OnPool() {
    AttackComponent::OnPool();
    _hasShot = false;
    isReadyForRotation = false;
}

void TurretAttackComponent::AttackInDirection(Direction direction, LevelEntity* triggerer) {
    AttackComponent::AttackInDirection(direction, triggerer);
    isReadyForRotation = false;
    RotationalMovementComponent& rotation = *entity->rotationalMovementComponent;
    rotation.RotateTo(DirectionExtensions::ToDegrees(direction));
    // ShootProjectile() later reads its direction back from this rotation, so a turret that went
    // on turning could fire in another direction than the one it attacks.
    if (rotation.IsRotating())
        rotation.StopRotation();
    EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "attack", false, direction);
}

void TurretAttackComponent::SyncedUpdate(int gameplayTick, int timeScaledTicks) {
    AttackComponent::SyncedUpdate(gameplayTick, timeScaledTicks);
    // With >=, a count that jumps from 9 to 11 still shoots when attackOnTimeScaledTick is 10.
    if (isAttacking && !_hasShot && timeScaledTicksSinceAttack >= attackOnTimeScaledTick)
        ShootProjectile();
}

void TurretAttackComponent::ShootProjectile() {
    // Set before the projectile is created, so a null result below uses up the shot and later
    // updates of this attack don't try again.
    _hasShot = true;
    LevelEntity* projectile = entity->projectileShooterComponent->CreateProjectile();
    if (!projectile)
        return;
    const Direction direction = DirectionHelper::DirectionFromRotation(entity->rotationalMovementComponent->Rotation());
    projectile->projectileComponent->ShootFromEntity(*entity, direction);
    Cues::PlaySound(*entity, shootSound);
}

void TurretAttackComponent::EndAttack() {
    AttackComponent::EndAttack();
    _hasShot = false;
    isReadyForRotation = true;
    // A turret without a toggle, or with its toggle off, isn't set turning again here.
    if (entity->toggleComponent && entity->toggleComponent->isOn)
        entity->rotationalMovementComponent->StartRotation();
    isReadyForRotation = false;
}

} // namespace warren
