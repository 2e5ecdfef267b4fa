#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Lies on a ground, and holds every other entity that comes there.
class StickyComponent : public EntityComponent {
public:
    void TakeSlots(ComponentSlots& slots) override { Take(slots.stickyComponent, this); }
    void OnPool() override;
};

} // namespace warren
