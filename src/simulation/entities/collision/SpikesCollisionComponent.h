#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

class SpikesAttackComponent;

// Lowered spikes touch nothing. When they rise, entities above them cause new contacts.
class SpikesCollisionComponent final : public CollisionComponent {
public:
    void OnCreate() override;
    void OnPool() override;
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    bool ShouldRecoilCollidingEntity(LevelEntity& other) const override;

private:
    void ClearIgnoredCollisions();

    SpikesAttackComponent* _attack = nullptr;
    std::vector<const ColliderComponent*> _ignored; // colliders to ignore until the spikes rise
};

} // namespace warren
