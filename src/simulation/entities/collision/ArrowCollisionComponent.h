#pragma once

#include "simulation/entities/collision/ProjectileCollisionComponent.h"

namespace warren {

// Also kills what is soft.
class ArrowCollisionComponent final : public ProjectileCollisionComponent {
public:
    void CollisionEnter(LevelEntity& other) override;
};

} // namespace warren
