/*
 * Builds the component that fits a portal's way, on a scene object of its own, and binds it to the
 * lobby and the portal's entity. Make() chooses the type through MakeFor(), and Watch() then
 * stores the two pointers, subscribes to entries, and lets the subclass dress the portal before
 * its name is shown. After that the subscription drives the portal: the local player's entry is
 * passed to the subclass, while other entities may be removed.
 */
#include "app/lobbies/LobbyPortal.h"

#include "app/lobbies/CreateLevelPortalComponent.h"
#include "app/lobbies/LinkedCommunityFilterComponent.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "app/lobbies/LobbyScene.h"
#include "app/lobbies/PortalKingdomComponent.h"
#include "app/lobbies/PortalName.h"
#include "app/lobbies/PortalWay.h"
#include "app/lobbies/SpectatePortalComponent.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/PortalComponent.h"

namespace warren {

namespace {

LobbyPortal* MakeFor(PortalWay way, LobbyScene& lobby, SceneObject& object) {
    switch (way) {
    case PortalWay::Kingdom:
        return &object.AddComponent<PortalKingdomComponent>();
    case PortalWay::Realm:
        return &object.AddComponent<LinkedRealmComponent>();
    case PortalWay::LevelPack:
        return &object.AddComponent<LinkedLevelPackComponent>();
    case PortalWay::CommunityLevels:
        return &object.AddComponent<LinkedCommunityFilterComponent>();
    case PortalWay::Spectate:
        return &object.AddComponent<SpectatePortalComponent>();
    case PortalWay::CreateLevel:
        // Without a builder in the app this portal counts as one that leads nowhere.
        return AppOf(lobby).Builder() ? &object.AddComponent<CreateLevelPortalComponent>() : nullptr;
    case PortalWay::Nowhere:
        return nullptr;
    }
    return nullptr;
}

} // namespace

LobbyPortal* LobbyPortal::Make(LobbyScene& lobby, LevelEntity& entity) {
    SceneObject& object = lobby.GetScene().Create("portal", &lobby.Owner());
    LobbyPortal* portal = MakeFor(WayOf(*entity.tileObject), lobby, object);
    // The object is created before the way is known, so it is destroyed again if no component was
    // put on it.
    if (portal)
        portal->Watch(lobby, entity);
    else
        lobby.GetScene().Destroy(object);
    return portal;
}

void LobbyPortal::Watch(LobbyScene& lobby, LevelEntity& entity) {
    _lobby = &lobby;
    _entity = &entity;
    _entered = entity.portalComponent->onEntityEntered.Add([this](LevelEntity& other) {
        LevelEnvironment& environment = *_entity->environment;
        // Compares addresses, so only the local player's own entity triggers the portal. Others
        // are removed after the tick, not while their entry is still being handled.
        if (&other == environment.localPlayer)
            OnPlayerEntered();
        else if (RemovesOthers())
            environment.RemoveEntityAfterTick(other);
    });
    // Must come after the pointers are set, because overrides may use Lobby() and Entity().
    Dress();
    UpdateNameDisplay();
}

void LobbyPortal::UpdateNameDisplay() {
    // Asked anew on each call, so a change of language also brings the highlight up to date.
    const std::optional<Color> color = LeadsOn() ? std::optional(LevelMessages::Gold) : std::nullopt;
    const std::string name = NameOfPortal(*_entity->tileObject, AppOf(*this).GetProgram().GetMedia().GetTerms());
    if (MessageDisplay* sign = _lobby->Messages().DisplayPermanentMessage(*_entity, name, true, color, false)) {
        PlacePortalName(*sign, *_entity->tileObject);
        sign->scale = LeadsOn() ? 1.4f : 1;
    }
}

void LobbyPortal::Reject() {
    PortalComponent::RejectPlayerFromPortal(_lobby->Manager().Environment());
}

std::string LobbyPortal::LinkOf(std::string_view tileObjectId) {
    // "realm.forest" has its dot at 5, so the rest is "forest". With no second dot, find() returns
    // npos and substr() takes the whole rest. An id such as "spectate" has no dot and gives an
    // empty string.
    const size_t dot = tileObjectId.find('.');
    if (dot == tileObjectId.npos)
        return {};
    const std::string_view rest = tileObjectId.substr(dot + 1);
    return std::string(rest.substr(0, rest.find('.')));
}

} // namespace warren
