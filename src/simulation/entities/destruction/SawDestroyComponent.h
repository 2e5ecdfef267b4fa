#pragma once

#include "simulation/entities/destruction/DestroyComponent.h"

namespace warren {

// If a saw is destroyed by another one that isn't harder, both are destroyed.
class SawDestroyComponent final : public DestroyComponent {
public:
    bool ShouldDestroyByEntity(const LevelEntity& other) const override;
    void DestroyByEntity(LevelEntity& other) override;
};

} // namespace warren
