#pragma once

#include "simulation/entities/collision/ProjectileCollisionComponent.h"

namespace warren {

// An arrow also destroys soft entities that it touches.
class ArrowCollisionComponent final : public ProjectileCollisionComponent {
public:
    void CollisionEnter(LevelEntity& other) override;
};

} // namespace warren
