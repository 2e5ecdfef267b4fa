#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// Lights the bomb when another entity pushes it.
class BombCollisionComponent final : public CollisionComponent {
public:
    void CollisionEnter(LevelEntity& other) override;
    void CollisionStay(LevelEntity& other) override;

private:
    void TriggerIfNeeded(LevelEntity& other);
};

} // namespace warren
