#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// Switches the lever when a character runs into it.
class LeverCollisionComponent final : public CollisionComponent {
public:
    void CollisionEnter(LevelEntity& other) override;
};

} // namespace warren
