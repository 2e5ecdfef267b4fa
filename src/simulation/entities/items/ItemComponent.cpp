/*
 * Plays an item's idle sound from unpooling to pooling, and passes a picked-up item on to the
 * inventory of whoever took it.
 */
#include "simulation/entities/items/ItemComponent.h"

#include "engine/Record.h"
#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

namespace warren {

const Record<ItemComponent>& ItemComponent::Settings() {
    static const Record<ItemComponent> Fields = {
        Component::Settings(),
        {"displayInHUD", &ItemComponent::displayInHUD},
        {"idleSound", &ItemComponent::idleSound},
        {"pickupSound", &ItemComponent::pickupSound},
        {"usageSound", &ItemComponent::usageSound},
        {"pickupMessageKey", &ItemComponent::pickupMessageKey},
        {"pickupParticles", &ItemComponent::pickupParticles},
    };
    return Fields;
}

void ItemComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    Cues::Tell(Cue::Kind::LoopingSound, *entity, idleSound);
}

void ItemComponent::OnPool() {
    // Names the same sound that OnUnpooled() started, so idleSound must not change while the item
    // is in use.
    Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, idleSound);
}

void ItemComponent::PickUpByEntity(LevelEntity& other) {
    // Only finds by the local player are reported. The tile object is dereferenced, so an item
    // that this player picks up must have one.
    if (&other == entity->environment->localPlayer)
        entity->environment->gameState->OnItemFound(*entity->tileObject);
    if (other.itemInventoryComponent)
        other.itemInventoryComponent->PickUpItem(*this);
}

} // namespace warren
