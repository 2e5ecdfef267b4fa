/*
 * Tells a follower what one entity adds to the cost of a cell. FollowComponent sums these costs,
 * and 100 counts as blocked. The base class returns baseCost with two exceptions, the elemental
 * variant can raise the result to 100, and the spikes variant ignores baseCost altogether.
 */
#include "simulation/entities/enemies/FollowCostComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/EffectContact.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

const Record<FollowCostComponent>& FollowCostComponent::Settings() {
    static const Record<FollowCostComponent> Fields = {
        Component::Settings(),
        {"baseCost", &FollowCostComponent::baseCost},
    };
    return Fields;
}

int FollowCostComponent::CurrentCost(const LevelEntity& follower) const {
    // Ground with a floatable component is something to step onto, so it mustn't add baseCost,
    // which is 100 unless set otherwise.
    if (entity->floatableComponent && GroundComponentExtensions::IsGround(entity))
        return 0;

    // Followers on the player's side keep out of the player's way.
    if (entity == entity->environment->localPlayer && follower.charmableComponent &&
        !follower.charmableComponent->IsEnemy(entity))
        return BlockedCost;
    return baseCost;
}

int ElementalCostComponent::CurrentCost(const LevelEntity& follower) const {
    using EffectComponentExtensions::GetEffectComponent;
    const ElementalType element = entity->tileObject->elementalType;
    // Unless both sides have an effect component for this element, nothing can catch, and the base
    // rules apply.
    const EffectComponent* source = GetEffectComponent(entity, element);
    const EffectComponent* target = GetEffectComponent(&follower, element);
    return source && target && IsCatching(*source, *target) ? BlockedCost : FollowCostComponent::CurrentCost(follower);
}

int SpikesCostComponent::CurrentCost(const LevelEntity&) const {
    return entity->toggleComponent && entity->toggleComponent->isOn ? BlockedCost : 0;
}

} // namespace warren
