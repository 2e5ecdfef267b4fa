#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

// Ground takes no notice of what flies over it or rests on it.
class GroundCollisionComponent final : public CollisionComponent {
public:
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    bool ShouldHandleCollisionStay(const LevelEntity& other) const override;
};

} // namespace warren
