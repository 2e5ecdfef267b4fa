#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// Lets a projectile fly over ground, and destroys it when it hits something that stops it.
class ProjectileCollisionComponent : public CollisionComponent {
public:
    bool IsCompatibleForRecoil(const LevelEntity&) const override { return false; }
    bool ShouldRecoilCollidingEntity(LevelEntity&) const override { return false; }
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    void CollisionEnter(LevelEntity& other) override;
};

} // namespace warren
