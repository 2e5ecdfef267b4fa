#pragma once

#include "simulation/entities/destruction/DestroyComponent.h"

namespace warren {

// A projectile is destroyed by solid entities at the height at which it flies. It stops where it hit them.
class ProjectileDestroyComponent : public DestroyComponent {
public:
    bool ShouldDestroyByEntity(const LevelEntity& other) const override;
    void DestroyByEntity(LevelEntity& other) override;

private:
    bool IsSafeFromShooter(const LevelEntity& other) const;
};

} // namespace warren
