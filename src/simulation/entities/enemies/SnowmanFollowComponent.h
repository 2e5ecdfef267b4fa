#pragma once

#include "simulation/entities/enemies/FollowComponent.h"

namespace warren {

// Charges at whom it follows as soon as the way is straight and clear, and through what it can destroy on its path.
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
