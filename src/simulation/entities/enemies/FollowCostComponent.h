#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// How hard it is for followers to enter the tile on which the entity stands. 100 means that the tile is blocked.
class FollowCostComponent : public EntityComponent {
public:
    static constexpr int BlockedCost = 100;

    int baseCost = BlockedCost;

    static const Record<FollowCostComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.followCostComponent, this); }

    virtual int CurrentCost(const LevelEntity& follower) const;
};

// The tile is blocked for followers that the entity's element would affect.
class ElementalCostComponent final : public FollowCostComponent {
public:
    int CurrentCost(const LevelEntity& follower) const override;
};

// Blocks the tile for followers while the spikes are raised.
class SpikesCostComponent final : public FollowCostComponent {
public:
    int CurrentCost(const LevelEntity& follower) const override;
};

} // namespace warren
