#include "app/lobbies/LobbyPortal.h"

#include "app/lobbies/CreateLevelPortalComponent.h"
#include "app/lobbies/LinkedCommunityFilterComponent.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "app/lobbies/LobbyScene.h"
#include "app/lobbies/PortalKingdomComponent.h"
#include "app/lobbies/PortalName.h"
#include "app/lobbies/SpectatePortalComponent.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/App.h"
#include "shell/BuilderWays.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/PortalComponent.h"

namespace warren {

LobbyPortal* LobbyPortal::Make(LobbyScene& lobby, LevelEntity& entity) {
    SceneObject& object = lobby.GetScene().Create("portal", &lobby.Owner());
    LobbyPortal* portal = nullptr;
    if (entity.entityName == "portal_ground_kingdom")
        portal = &object.AddComponent<PortalKingdomComponent>();
    else if (entity.Id().starts_with("realm."))
        portal = &object.AddComponent<LinkedRealmComponent>();
    else if (entity.Id().starts_with("level_pack."))
        portal = &object.AddComponent<LinkedLevelPackComponent>();
    else if (entity.Id().starts_with("community_play."))
        portal = &object.AddComponent<LinkedCommunityFilterComponent>();
    else if (entity.Id() == "spectate")
        portal = &object.AddComponent<SpectatePortalComponent>();
    else if (entity.Id() == "create_level" && App::Instance()->Builder())
        portal = &object.AddComponent<CreateLevelPortalComponent>();
    else
        lobby.GetScene().Destroy(object);
    if (portal)
        portal->Watch(lobby, entity);
    return portal;
}

void LobbyPortal::Watch(LobbyScene& lobby, LevelEntity& entity) {
    _lobby = &lobby;
    _entity = &entity;
    _entered = entity.portalComponent->onEntityEntered.Add([this](LevelEntity& other) {
        LevelEnvironment& environment = *_entity->environment;
        if (&other == environment.localPlayer)
            OnPlayerEntered();
        else if (RemovesOthers())
            environment.RemoveEntityAfterTick(other);
    });
    Dress();
    ShowName();
}

void LobbyPortal::ShowName() {
    const std::optional<Color> color = LeadsOn() ? std::optional(LevelMessages::Gold) : std::nullopt;
    if (MessageDisplay* name = _lobby->Messages().DisplayPermanentMessage(*_entity, NameOfPortal(*_entity->tileObject),
                                                                          true, color, false)) {
        name->baseYPosition = HeightOfPortalName(*_entity->tileObject);
        name->scale = LeadsOn() ? 1.4f : 1;
    }
}

void LobbyPortal::Reject() {
    PortalComponent::RejectPlayerFromPortal(_lobby->Manager().Environment());
}

std::string LobbyPortal::LinkOf(std::string_view tileObjectId) {
    const size_t dot = tileObjectId.find('.');
    if (dot == tileObjectId.npos)
        return {};
    const std::string_view rest = tileObjectId.substr(dot + 1);
    return std::string(rest.substr(0, rest.find('.')));
}

} // namespace warren
