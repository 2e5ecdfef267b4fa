/*
 * Registers the components for items, containers, links, goals and quests in the given collection
 * of types, each under a string equal to its class name. The strings are literals, so renaming a
 * class doesn't change them.
 */
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/items/ContainableComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/items/CrownComponent.h"
#include "simulation/entities/items/EndGoalTriggerComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/items/LandPotionItemComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/items/PortalGemComponent.h"
#include "simulation/entities/items/QuestTargetComponent.h"

namespace warren {

void AddItemComponents(ComponentTypes& types) {
    types.Add<ItemComponent>("ItemComponent");
    types.Add<CrownComponent>("CrownComponent");
    types.Add<LandPotionItemComponent>("LandPotionItemComponent");
    types.Add<PortalGemComponent>("PortalGemComponent");
    types.Add<ItemInventoryComponent>("ItemInventoryComponent");
    types.Add<ContainerComponent>("ContainerComponent");
    types.Add<ContainableComponent>("ContainableComponent");
    types.Add<LinkableComponent>("LinkableComponent");
    // GroundLinkableComponent and the two quest components below have no header of their own name
    // among the includes above; like ItemComponent, they must be declared in one of the others.
    types.Add<GroundLinkableComponent>("GroundLinkableComponent");
    types.Add<EndGoalTriggerComponent>("EndGoalTriggerComponent");
    types.Add<CollideQuestComponent>("CollideQuestComponent");
    types.Add<SlideIceQuestComponent>("SlideIceQuestComponent");
}

} // namespace warren
