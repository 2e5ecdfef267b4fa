#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Prepares an entity that is released from a container.
class ContainableComponent final : public EntityComponent {
public:
    // Whether the entity is invisible inside a container, as a surprise.
    bool hideInContainer = false;

    static const Record<ContainableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.containableComponent, this); }

    // Called before and after the released entity is added to the level.
    void WillReleaseFromContainer(const LevelEntity& container);
    void DidReleaseFromContainer(const LevelEntity& container);
};

} // namespace warren
