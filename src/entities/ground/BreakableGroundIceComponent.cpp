/*
 * Ties ground ice to the freezing and burning of its own entity: a thaw stops further freeze
 * updates, and a burn that runs to its end takes away the slipperiness. The entity needs
 * freezable, burnable and ground components, as none is checked.
 */
#include "entities/ground/BreakableGroundIceComponent.h"

#include "entities/LevelEntity.h"
#include "entities/destruction/BurnableComponent.h"
#include "entities/destruction/DestroyComponent.h"
#include "entities/destruction/FreezableComponent.h"
#include "entities/ground/GroundComponent.h"

namespace warren {

void BreakableGroundIceComponent::OnCreate() {
    entity->freezableComponent->onIsAffectedChanged.AddForever([this](bool isFrozen, LevelEntity&) {
        if (!isFrozen && !DestroyComponentExtensions::IsDestroyed(entity))
            entity->freezableComponent->skipUpdates = true; // water doesn't freeze again by itself
    });
    // Plain assignment, so this replaces any earlier handler, unlike AddForever above, which adds
    // one.
    entity->burnableComponent->onEffectFullyElapsed = [this] { entity->groundComponent->isSlippery = false; };
}

} // namespace warren
