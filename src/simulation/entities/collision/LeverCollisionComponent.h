#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// Whatever runs into a lever may switch it.
class LeverCollisionComponent final : public CollisionComponent {
public:
    void CollisionEnter(LevelEntity& other) override;
};

} // namespace warren
