/*
 * Sorts colliders into bit flags, so that pairs without any effect on each other can be left out
 * of collision detection. KindsOf gives each collider two masks: what it is, and which kinds it
 * ignores. The masks of a body follow from the components of its entity, whereas those of a sensor
 * depend on whether it serves for attacking or following.
 */
#include "simulation/entities/collision/ColliderKind.h"

#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/RiverCollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"
#include "simulation/entities/ground/GroundComponent.h"

#include <algorithm>

namespace warren {

namespace {

// Each flag is a reason why certain other colliders ignore this one.
enum Kind : uint32_t {
    Sensor = 1 << 0,
    OverGround = 1 << 1,

    // The following flags are only for bodies, not for sensors.
    NoCharacter = 1 << 2,
    NoVictim = 1 << 3, // attacking enemies can't harm it, or have no reason to
    Immovable = 1 << 4,
    Saw = 1 << 5,
    Paddle = 1 << 6,
    MetalPaddle = 1 << 7,
    NotCarriedByRivers = 1 << 8,
};

// Compares addresses, because a collider of the same entity may also be its body. Without an
// attack sensor the answer is false.
bool IsAttackSensor(const ColliderComponent& collider) {
    const AttackComponent* attack = collider.entity->attackComponent;
    return attack && attack->attackSensor && attack->attackSensor->mainCollider == &collider;
}

bool IsFollowSensor(const ColliderComponent& collider) {
    const FollowComponent* follow = collider.entity->followComponent;
    return follow && follow->followSensor && follow->followSensor->mainCollider == &collider;
}

bool IsMetal(const LevelEntity& entity) {
    return entity.kind.materialType == MaterialType::Metal || entity.kind.materialType == MaterialType::Gold;
}

// Whether the collider ignores the ground below it: a saw, a paddle, or a sensor that waits for a victim.
bool IsOverGround(const ColliderComponent& collider) {
    // The attack sensor of an entity that is ground itself is excepted and can still touch other
    // ground.
    const LevelEntity& entity = *collider.entity;
    return entity.sawComponent || entity.paddleComponent ||
           (IsAttackSensor(collider) && !GroundComponentExtensions::IsGroundObject(&entity));
}

bool IsAttacker(std::string_view entityName) {
    // A name without a known kind doesn't count as an attacker.
    const auto kind = LocalBuilderItemManager::FindKind(entityName);
    return kind && (kind->IsObstacleType(ObstacleType::Goat) || kind->IsObstacleType(ObstacleType::Snowman));
}

bool CanBeVictim(const LevelEntity& entity) {
    if (!entity.destroyComponent)
        return false;
    const auto& destroyers = entity.destroyComponent->allowedDestroyers;
    // An empty list means that the destroyers aren't restricted. A charmable entity counts even if
    // its list names no attacker, but it needs a destroy component, too.
    return entity.charmableComponent || destroyers.empty() || std::ranges::any_of(destroyers, IsAttacker);
}

uint32_t KindsOfBody(const LevelEntity& entity) {
    const auto kindIf = [](bool isSo, Kind kind) { return isSo ? kind : 0u; };
    // Flags add up. For example, a metal paddle gets both Paddle and MetalPaddle, 64 + 128 = 192,
    // so a mask with either flag matches it.
    return kindIf(!entity.characterComponent, NoCharacter) | kindIf(!CanBeVictim(entity), NoVictim) |
           kindIf(!entity.movementComponent, Immovable) | kindIf(entity.sawComponent, Saw) |
           kindIf(entity.paddleComponent, Paddle) | kindIf(entity.paddleComponent && IsMetal(entity), MetalPaddle) |
           kindIf(!RiverCollisionComponent::CanCarry(entity), NotCarriedByRivers);
}

uint32_t IgnoredByBody(const LevelEntity& entity) {
    uint32_t ignored = 0;
    // For example, the ground has OverGround (2) in its ignored mask and a saw has it in its own
    // mask, so the two never touch.
    if (GroundComponentExtensions::IsGroundObject(&entity))
        ignored |= OverGround;
    // An entity without a movement component can't move into a hole.
    if (entity.holeComponent)
        ignored |= Immovable;
    if (entity.plateCollisionComponent)
        ignored |= Saw | Paddle;
    if (entity.riverCollisionComponent)
        ignored |= NotCarriedByRivers;
    // Paddles of other materials still touch the pit.
    if (entity.elementPitComponent)
        ignored |= MetalPaddle;
    return ignored;
}

uint32_t IgnoredBySensor(const ColliderComponent& sensor) {
    // Sensors ignore each other, so they only detect bodies.
    uint32_t ignored = Sensor;
    if (IsFollowSensor(sensor))
        ignored |= NoCharacter;
    // These conditions don't exclude each other: a collider that serves as both sensors ignores
    // both kinds.
    if (IsAttackSensor(sensor))
        ignored |= NoVictim;
    if (IsAttackSensor(sensor) && sensor.entity->GetObstacleType() == ObstacleType::Snowman)
        ignored |= Saw; // snowmen don't smash saws
    return ignored;
}

} // namespace

ColliderKinds KindsOf(const ColliderComponent& collider) {
    const LevelEntity& entity = *collider.entity;
    // The only flag besides Sensor that a sensor can have, so it is found before bodies and
    // sensors are told apart.
    const uint32_t overGround = IsOverGround(collider) ? OverGround : 0u;
    if (collider.IsSensor())
        return {.own = Sensor | overGround, .ignored = IgnoredBySensor(collider)};
    return {.own = KindsOfBody(entity) | overGround, .ignored = IgnoredByBody(entity)};
}

} // namespace warren
