#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

class SpikesAttackComponent;

// Spikes touch nothing while they are down. When they rise, whatever is there touches them anew.
class SpikesCollisionComponent final : public CollisionComponent {
public:
    void OnCreate() override;
    void OnPool() override;
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;

private:
    void ClearIgnoredCollisions();

    SpikesAttackComponent* _attack = nullptr;
    std::vector<const ColliderComponent*> _ignored; // since the spikes went down
};

} // namespace warren
