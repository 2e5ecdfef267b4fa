#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// How hard it is for a follower to enter the tile where the entity stands. 100 is blocked.
class FollowCostComponent : public EntityComponent {
public:
    static constexpr int BlockedCost = 100;

    int baseCost = BlockedCost;

    static const Record<FollowCostComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.followCostComponent, this); }

    virtual int CurrentCost(const LevelEntity& follower) const;
};

// Blocked for followers that the element would affect.
class ElementalCostComponent final : public FollowCostComponent {
public:
    int CurrentCost(const LevelEntity& follower) const override;
};

// Free while the spikes are down.
class SpikesCostComponent final : public FollowCostComponent {
public:
    int CurrentCost(const LevelEntity& follower) const override;
};

} // namespace warren
