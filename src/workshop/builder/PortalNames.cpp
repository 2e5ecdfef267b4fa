#include "workshop/builder/PortalNames.h"

#include "app/lobbies/LinkedCommunityFilterComponent.h"
#include "app/lobbies/PortalName.h"
#include "level/LevelDefinition.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

void PortalNames::Show(const LevelDefinition& lobby) {
    constexpr Vector2 OverPortal = {0, 0.9f};
    const LevelView& level = *GetComponent<LevelView>();
    Media& media = level.GetMedia();
    _names.clear();
    for (const auto& [object, container] : lobby.TileObjects(false)) {
        const std::string name = NameOfPortal(*object);
        if (name.empty())
            continue;
        const LevelEntity* portal = level.Environment().EntityWithObjectId(object->id);
        if (portal && object->id.starts_with("community_play."))
            LinkedCommunityFilterComponent::Dress(level, *portal);
        auto bubble = std::make_unique<MessageDisplay>(media.GetFonts(), media.GetTerms());
        bubble->DisplayMessage(name, {}, false);
        bubble->baseYPosition = HeightOfPortalName(*object);
        bubble->Update(bubble->fadeInDuration); // it is there at once, after every edit
        _names.push_back(
            {LevelEnvironment::CenterForCoordinate(object->startCoordinate) + OverPortal, std::move(bubble)});
    }
}

void PortalNames::Draw(DrawList& list) {
    const float pixelsPerTile = GetComponent<LevelView>()->pixelsPerTile;
    for (const Name& name : _names)
        name.bubble->Draw(list, name.place, OrderIn(SortingLayer::Messages, SortingOrderForY(name.place.y)),
                          pixelsPerTile);
}

} // namespace warren
