#pragma once

#include "entities/collision/CollisionComponent.h"

namespace warren {

// Carries floating ground downstream, over all tiles of the river that flow alike, in one go.
class RiverCollisionComponent final : public CollisionComponent {
public:
    void TakeSlots(ComponentSlots& slots) override;
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    void CollisionStay(LevelEntity& other) override;
};

} // namespace warren
