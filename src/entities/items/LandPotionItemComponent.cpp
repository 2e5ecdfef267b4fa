/*
 * Uses up a land potion as soon as it enters a character's inventory, if the character can use
 * one.
 */
#include "entities/items/LandPotionItemComponent.h"

#include "entities/LevelEntity.h"
#include "entities/ground/CharacterComponent.h"
#include "entities/movement/MovementComponent.h"

namespace warren {

void LandPotionItemComponent::DidAddToInventory(LevelEntity& owner) {
    CharacterComponent* character = owner.characterComponent;
    // The projected landing position counts, not the current one, as the owner may still be moving
    // when it picks the item up.
    if (character && character->CanUseLandPotion())
        character->UseLandPotionAtPosition(MovementComponentExtensions::ProjectedLandingPosition(&owner));
}

} // namespace warren
