#pragma once

#include "entities/collision/CollisionComponent.h"

namespace warren {

// Spikes touch nothing while they are down.
class SpikesCollisionComponent final : public CollisionComponent {
public:
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;
};

} // namespace warren
