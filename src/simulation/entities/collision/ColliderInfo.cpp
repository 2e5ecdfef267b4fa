/*
 * Compares the movement or facing of a colliding entity with the position of another one.
 */
#include "simulation/entities/collision/ColliderInfo.h"

#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

bool ColliderInfo::IsMovingAwayFrom(const LevelEntity& other) const {
    // For example, an entity that moves east moves away from one in the west, because the opposite
    // of west is east.
    return movementDirection == DirectionExtensions::Opposite(_entity.DirectionTowards(other));
}

bool ColliderInfo::IsFacing(const LevelEntity& other) const {
    return MovementComponentExtensions::FacingDirection(_entity) == _entity.DirectionTowards(other);
}

bool ColliderInfo::IsMoving() const {
    return MovementComponentExtensions::CurrentMoveOperation(&_entity) ||
           EasingComponentExtensions::IsEasingIntoPosition(&_entity);
}

} // namespace warren
