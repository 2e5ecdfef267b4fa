/*
 * Lets a hole serve one entity at a time, by asking the movement system who holds its lock.
 */
#include "simulation/entities/collision/HoleCollisionComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/destruction/DestroyComponent.h"

namespace warren {

const Record<HoleCollisionComponent>& HoleCollisionComponent::Settings() {
    // Starts from the base class's fields, so that a hole accepts those settings too.
    static const Record<HoleCollisionComponent> Fields = {
        CollisionComponent::Settings(),
        {"disableLocking", &HoleCollisionComponent::disableLocking},
    };
    return Fields;
}

bool HoleCollisionComponent::IsCompatibleForRecoil(const LevelEntity& other) const {
    return !disableLocking && other.movementComponent && !DestroyComponentExtensions::IsDestroyed(&other) &&
           !entity->environment->movementSystem->IsHoleLockedBy(*entity, other);
}

bool HoleCollisionComponent::ShouldRecoilCollidingEntity(LevelEntity& other) const {
    const MovementSystem& movement = *entity->environment->movementSystem;
    // If A holds the lock, B bounces off and A doesn't. With no lock held, neither does.
    return !disableLocking && movement.IsHoleLocked(*entity) && !movement.IsHoleLockedBy(*entity, other);
}

} // namespace warren
