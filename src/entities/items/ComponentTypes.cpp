/*
 * Registers the components of items, inventories, containers, links and quests, each type paired
 * with the text that names it. The compiler doesn't check the text against the type.
 */
#include "entities/EntityComponentTypes.h"
#include "entities/items/ContainableComponent.h"
#include "entities/items/ContainerComponent.h"
#include "entities/items/CrownComponent.h"
#include "entities/items/EndGoalTriggerComponent.h"
#include "entities/items/ItemInventoryComponent.h"
#include "entities/items/LandPotionItemComponent.h"
#include "entities/items/LinkableComponent.h"
#include "entities/items/PortalGemComponent.h"
#include "entities/items/QuestTargetComponent.h"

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
    types.Add<GroundLinkableComponent>("GroundLinkableComponent");
    types.Add<EndGoalTriggerComponent>("EndGoalTriggerComponent");
    // Neither quest type has a header of its own name above, nor do ItemComponent and
    // GroundLinkableComponent. They come with other headers, so check these lines before dropping
    // an include.
    types.Add<CollideQuestComponent>("CollideQuestComponent");
    types.Add<SlideIceQuestComponent>("SlideIceQuestComponent");
}

} // namespace warren
