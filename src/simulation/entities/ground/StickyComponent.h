#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// A web or another sticky thing on the ground. It holds every entity that comes there.
class StickyComponent : public EntityComponent {
public:
    void TakeSlots(ComponentSlots& slots) override { Take(slots.stickyComponent, this); }
    void OnPool() override;
};

} // namespace warren
