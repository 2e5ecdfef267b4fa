/*
 * Ties ice ground to its freezing and burning effects with two callbacks registered at creation:
 * the end of freezing pauses the freezable component, and a burn that runs its full course ends
 * the slipperiness.
 */
#include "simulation/entities/ground/BreakableGroundIceComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"

namespace warren {

void BreakableGroundIceComponent::OnCreate() {
    entity->freezableComponent->onIsAffectedChanged.AddForever([this](bool isFrozen, LevelEntity&) {
        if (!isFrozen && !DestroyComponentExtensions::IsDestroyed(entity))
            entity->freezableComponent->skipUpdates = true; // water doesn't freeze again by itself
    });
    // GroundComponent::OnPool() restores isSlippery for the entity's next use.
    entity->burnableComponent->onEffectFullyElapsedAction = [this] { entity->groundComponent->isSlippery = false; };
}

} // namespace warren
