#pragma once

#include "simulation/entities/enemies/FollowComponent.h"

namespace warren {

// Charges at its target as soon as the way is straight and clear. Also charges at obstacles on its
// path that it can destroy.
class SnowmanFollowComponent final : public FollowComponent {
public:
    static constexpr int CostForDestroyableBlockingEntity = 80;

    bool IsDestroyableBlockingEntity(const LevelEntity& other) const;

    void ExecuteActionForPath() override;

protected:
    int32_t CostForEntity(const LevelEntity& other) const override;

private:
    void AttackEntityOnCoordinate(Coordinate coordinate, Direction direction);
};

} // namespace warren
