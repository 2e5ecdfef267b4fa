#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// Flies over ground, and ends at what can stop it.
class ProjectileCollisionComponent : public CollisionComponent {
public:
    bool IsCompatibleForRecoil(const LevelEntity&) const override { return false; }
    bool ShouldRecoilCollidingEntity(LevelEntity&) const override { return false; }
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    void CollisionEnter(LevelEntity& other) override;
};

} // namespace warren
