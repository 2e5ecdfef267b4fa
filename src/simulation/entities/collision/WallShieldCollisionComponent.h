/*
 * Declares the collision hooks through which a shield filters contacts, limits recoil and reacts
 * to overlapping entities. The class adds no fields, so its answers depend on the current state of
 * the entities involved.
 */
#pragma once

#include "simulation/entities/collision/CollisionComponent.h"

namespace warren {

class WallShieldComponent;

// Keeps dangerous entities out of the shield, and protected ones inside.
class WallShieldCollisionComponent final : public CollisionComponent {
public:
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    bool IsCompatibleForRecoil(const LevelEntity& other) const override;
    Direction DirectionForRecoil(const LevelEntity& other) const override;
    void WillCauseMovementReversal(LevelEntity& other) override;
    void CollisionStay(LevelEntity& other) override;
    // Replaces the handling of the base class with nothing. CollisionStay() notices by distance
    // that an entity has left the shield.
    void CollisionExit() override {}

private:
    bool Protects(const LevelEntity& other) const;
    void HoldIn(LevelEntity& other);
};

} // namespace warren
