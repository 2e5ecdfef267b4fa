/*
 * Starts each life enabled and with updates on, whatever the last life left behind.
 */
#include "simulation/entities/EntityComponent.h"

#include "engine/ComponentCast.h"

namespace warren {

void EntityComponent::OnUnpooled() {
    SetEnabled(true);
    if (auto* updatable = ComponentCast<ISyncedUpdatable>(*this))
        updatable->skipUpdates = false;
}

} // namespace warren
