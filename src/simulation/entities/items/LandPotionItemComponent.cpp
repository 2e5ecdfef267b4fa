/*
 * Uses a land potion as soon as it enters an inventory, at the projected landing position, if the
 * owner is a character that can use it at that moment.
 */
#include "simulation/entities/items/LandPotionItemComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

void LandPotionItemComponent::DidAddToInventory(LevelEntity& owner) {
    CharacterComponent* character = owner.characterComponent;
    if (character && character->CanUseLandPotion())
        character->UseLandPotionAtPosition(MovementComponentExtensions::ProjectedLandingPosition(&owner));
}

} // namespace warren
