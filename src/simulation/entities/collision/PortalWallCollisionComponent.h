#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// An open portal in a wall lets in entities that move north. All others bounce off.
class PortalWallCollisionComponent final : public CollisionComponent {
public:
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;
};

} // namespace warren
