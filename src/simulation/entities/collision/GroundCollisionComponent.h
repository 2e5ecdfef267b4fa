#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// Ground ignores projectiles that fly over it, and entities that rest on it.
class GroundCollisionComponent final : public CollisionComponent {
public:
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    bool ShouldHandleCollisionStay(const LevelEntity& other) const override;
};

} // namespace warren
