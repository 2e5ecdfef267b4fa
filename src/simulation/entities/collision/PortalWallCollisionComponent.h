#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// An open portal lets in what moves north.
class PortalWallCollisionComponent final : public CollisionComponent {
public:
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;
};

} // namespace warren
