/*
 * When an enemy comes out of the pool, gives it the crown that belongs to its tile object's
 * element, then stops its effect of that element from spreading by contact. An element without a
 * crown, or an enemy without an inventory, leaves both steps out.
 */
#include "entities/ground/EnemyComponent.h"

#include "entities/LevelEntity.h"
#include "entities/destruction/EffectComponent.h"
#include "entities/items/ItemInventoryComponent.h"

namespace warren {

void EnemyComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    const ElementalType elementalType = entity->tileObject->elementalType;
    const std::string_view crown = CrownComponent::EntityNameForElementalType(elementalType);
    if (crown.empty() || !entity->itemInventoryComponent)
        return;
    entity->itemInventoryComponent->GiveItem(crown);
    if (EffectComponent* effect = EffectComponentExtensions::GetEffectComponent(entity, elementalType))
        effect->affectOnContact = false;
}

} // namespace warren
