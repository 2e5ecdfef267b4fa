#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// On every kind that a container may hold.
class ContainableComponent final : public EntityComponent {
public:
    // It is a surprise: nobody sees it inside.
    bool hideInContainer = false;

    static const Record<ContainableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.containableComponent, this); }

    // Before and after it joins the level.
    void WillReleaseFromContainer(const LevelEntity& container);
    void DidReleaseFromContainer(const LevelEntity& container);
};

} // namespace warren
