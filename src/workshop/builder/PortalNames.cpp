/*
 * Creates a name bubble for each lobby object that has a name and draws the bubbles over the
 * level. For an admin, OnStart() also fetches the kingdom with its drafts and fills the draft
 * names and gate ids, which Show() reads; until then, and for other users, both stay empty, so
 * names come from NameOfPortal() and no closed gate is opened. Show() rebuilds the bubbles from
 * the lobby's definition, and Draw() and NameOver() work on that result.
 */
#include "workshop/builder/PortalNames.h"

#include "app/lobbies/LinkedCommunityFilterComponent.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "app/lobbies/PortalName.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/records/User.h"
#include "level/LevelDefinition.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "shell/App.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <algorithm>

namespace warren {

void PortalNames::OnStart() {
    if (User::Current().isAdmin)
        StartRoutine(LearnDrafts());
}

Routine PortalNames::LearnDrafts() {
    const auto result = co_await AppOf(*this).Client<RemoteKingdomManager>().Get(KingdomId);
    // After a failed request the event isn't raised, and the portals keep the names they have.
    if (!result.success)
        co_return;
    const Kingdom& kingdom = result.success->responseObject;
    const KingdomContext& published = KingdomContext::Instance();
    for (const Realm& realm : kingdom.realms) {
        const std::string toRealm = LinkedRealmComponent::GetTileObjectIdForRealmId(realm.id);
        // `lobbyId` is read only after the answer has arrived, so it must be set by then. It
        // decides whether realms or the packs of one realm count as gates.
        if (kingdom.level == lobbyId)
            _gateIds.push_back(toRealm);
        // A realm that the published kingdom doesn't list is a draft. Published ones are left out
        // here, so that Show() names them through NameOfPortal().
        if (!published.realmIndexById.Find(realm.id))
            _draftNameByPortalId[toRealm] = realm.name;
        for (const LevelPack& pack : realm.levelPacks) {
            const std::string toPack = LinkedLevelPackComponent::GetTileObjectIdForLevelPackId(pack.id);
            if (realm.level == lobbyId)
                _gateIds.push_back(toPack);
            // An empty realm id means that no published realm contains the pack.
            if (published.GetRealmIdForLevelPackId(pack.id).empty())
                _draftNameByPortalId[toPack] = pack.name;
        }
    }
    // Raised once after both loops, so that listeners find names and gate ids complete.
    onDraftsKnown.Raise();
}

// Shows closed gates to realms and packs as open, because the game opens them for players.
void PortalNames::OpenIfItLeadsOn(const LevelEntity& portal) const {
    // A portal without a toggle counts as not closed, which also keeps the call below from using a
    // null component.
    const bool isClosed = portal.toggleComponent && !portal.toggleComponent->isOn;
    if (isClosed && std::ranges::find(_gateIds, portal.Id()) != _gateIds.end())
        portal.toggleComponent->ToggleByEntity(nullptr);
}

void PortalNames::Show(const LevelDefinition& lobby) {
    constexpr Vector2 OverPortal = {0, 0.9f};
    const LevelView& level = *GetComponent<LevelView>();
    Media& media = level.GetMedia();
    _names.clear();
    for (const auto& [object, container] : lobby.TileObjects(false)) {
        const auto draft = _draftNameByPortalId.find(object->id);
        std::string name =
            draft == _draftNameByPortalId.end() ? NameOfPortal(*object, media.GetTerms()) : draft->second;
        if (name.empty() && object->IsObstacleType(ObstacleType::PortalWall))
            name = "Unlinked";
        if (name.empty())
            continue;
        // Null if the level has no entity for the object. Its bubble is still made, because name
        // and place come from the definition.
        const LevelEntity* portal = level.Environment().EntityWithObjectId(object->id);
        if (portal)
            OpenIfItLeadsOn(*portal);
        if (portal && object->id.starts_with("community_play."))
            LinkedCommunityFilterComponent::Dress(level, *portal);
        auto bubble = std::make_unique<MessageDisplay>(media.GetFonts(), media.GetTerms());
        bubble->DisplayMessage(name, {}, false);
        bubble->Bounce(OverPortal, OverPortal);
        PlacePortalName(*bubble, *object);
        bubble->Update(bubble->fadeInDuration); // no fade-in, because every edit creates the names again
        _names.push_back(
            {object->id, LevelEnvironment::CenterForCoordinate(object->startCoordinate), std::move(bubble)});
    }
}

std::string_view PortalNames::NameOver(std::string_view portalId) const {
    const auto name = std::ranges::find(_names, portalId, &Name::portalId);
    return name == _names.end() ? std::string_view() : name->bubble->Message();
}

void PortalNames::Draw(DrawList& list) {
    const float pixelsPerTile = GetComponent<LevelView>()->pixelsPerTile;
    // One list is passed to all the bubbles of a frame, and each frame starts with an empty one.
    std::vector<Rect> places;
    for (const Name& name : _names)
        name.bubble->Draw(list, name.place, OrderIn(SortingLayer::Messages, SortingOrderForY(name.place.y)),
                          pixelsPerTile, places);
}

} // namespace warren
