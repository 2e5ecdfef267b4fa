/*
 * Equips an enemy when it leaves the pool: it receives the crown for its tile object's element,
 * and its own effect of that element stops acting on contact. Without a matching crown or an
 * inventory, neither happens.
 */
#include "simulation/entities/ground/EnemyComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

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
