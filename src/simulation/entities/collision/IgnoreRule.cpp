/*
 * Decides from the lasting traits of two colliders whether they can be left out of contact
 * handling altogether. The rules are one-sided, so each pair is tested both ways round.
 */
#include "simulation/entities/collision/IgnoreRule.h"

#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/RiverCollisionComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"
#include "simulation/entities/ground/GroundComponent.h"

namespace warren {

namespace {

bool IsAttackSensor(const ColliderComponent& collider) {
    const AttackComponent* attack = collider.entity->attackComponent;
    // Compares addresses, so the body of an attacking entity isn't taken for its sensor.
    return attack && attack->attackSensor && attack->attackSensor->mainCollider == &collider;
}

bool IsFollowSensor(const ColliderComponent& collider) {
    const FollowComponent* follow = collider.entity->followComponent;
    return follow && follow->followSensor && follow->followSensor->mainCollider == &collider;
}

bool IsMetal(const LevelEntity& entity) {
    return entity.tileObject->materialType == MaterialType::Metal ||
           entity.tileObject->materialType == MaterialType::Gold;
}

// What waits for a victim takes no notice of the ground, and neither does what moves over it.
bool IsIgnoredByGround(const ColliderComponent& other) {
    const LevelEntity& entity = *other.entity;
    // An attack sensor that belongs to a ground object is exempt, and so still notices other
    // ground.
    return entity.sawComponent || entity.paddleComponent ||
           (IsAttackSensor(other) && !GroundComponentExtensions::IsGroundObject(&entity));
}

// Each line pairs a trait of the first entity with what it disregards: a hole, for example,
// disregards whatever has no movement component.
bool IgnoresBody(const LevelEntity& entity, const LevelEntity& other) {
    return (entity.holeComponent && !other.movementComponent) ||
           (entity.plateCollisionComponent && (other.sawComponent || other.paddleComponent)) ||
           (entity.riverCollisionComponent && !RiverCollisionComponent::CanCarry(other)) ||
           (entity.elementPitComponent && other.paddleComponent && IsMetal(other));
}

bool Ignores(const ColliderComponent& collider, const ColliderComponent& other) {
    // A sensor has just this one rule on its own side. An attack sensor is still ignored by
    // ground, through the call with the arguments swapped.
    if (collider.IsSensor())
        return IsFollowSensor(collider) && !other.entity->characterComponent;
    return (GroundComponentExtensions::IsGroundObject(collider.entity) && IsIgnoredByGround(other)) ||
           (!other.IsSensor() && IgnoresBody(*collider.entity, *other.entity));
}

} // namespace

bool IgnoreEachOther(const ColliderComponent& a, const ColliderComponent& b) {
    return (a.IsSensor() && b.IsSensor()) || Ignores(a, b) || Ignores(b, a);
}

} // namespace warren
