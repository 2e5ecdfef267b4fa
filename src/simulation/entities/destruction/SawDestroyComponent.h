#pragma once

#include "simulation/entities/destruction/DestroyComponent.h"

namespace warren {

// Of two saws that meet, the softer one never survives alone.
class SawDestroyComponent final : public DestroyComponent {
public:
    bool ShouldDestroyByEntity(const LevelEntity& other) const override;
    void DestroyByEntity(LevelEntity& other) override;
};

} // namespace warren
