#pragma once

#include "simulation/entities/LevelEntity.h"

namespace warren {

// How an entity moves at the moment of a collision. IsMovingTowards() only compares directions, whereas
// LevelEntity::IsMovingTowards() is also true for two entities that will land on the same ground.
class ColliderInfo {
public:
    const Direction movementDirection;

    explicit ColliderInfo(const LevelEntity& entity) : movementDirection(entity.MovingDirection()), _entity(entity) {}

    bool IsMovingTowards(Vector2 position) const { return movementDirection == _entity.DirectionTowards(position); }
    bool IsMovingTowards(const LevelEntity& other) const { return IsMovingTowards(other.WorldCenter()); }
    bool IsMovingAwayFrom(const LevelEntity& other) const;
    bool IsFacing(const LevelEntity& other) const;

    // Whether the entity moves by itself, in an ease or a step. Being carried by moving ground doesn't count.
    bool IsMoving() const;

private:
    const LevelEntity& _entity;
};

} // namespace warren
