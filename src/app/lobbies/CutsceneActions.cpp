/*
 * Carries out the steps of a lobby cutscene. OnCutsceneSetup() puts the level into the state
 * before the event, and Play() then shows the change, using what setup saved or finding the
 * entities again by their ids. If the portal, gems or reward can't be found, the action ends
 * without an effect. Waits in fixed steps set the pace. Gems and rewards move the camera through
 * LookAt(), which leaves it alone once the round is active, while the opening wall pans in any
 * case.
 */
#include "app/lobbies/CutsceneActions.h"

#include "app/lobbies/LobbyScene.h"
#include "app/lobbies/PortalExit.h"
#include "app/lobbies/RealmLobbyScene.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "presentation/camera/ZBCamera.h"
#include "shell/App.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <cmath>

namespace warren {

namespace {

LevelEnvironment& EnvironmentOf(LobbyScene& lobby) {
    return lobby.Manager().Environment();
}

// Null when the lobby has no such portal.
PortalWallComponent* WallOf(LobbyScene& lobby, const std::string& portalId) {
    const LevelEntity* entity = EnvironmentOf(lobby).EntityWithObjectId(portalId);
    return entity ? dynamic_cast<PortalWallComponent*>(entity->portalComponent) : nullptr;
}

// Null if the portal, its view or the gems component is missing.
PortalGemsComponent* GemsOf(LobbyScene& lobby, const std::string& portalId) {
    const LevelEntity* entity = EnvironmentOf(lobby).EntityWithObjectId(portalId);
    const EntityView* view = entity ? lobby.View().FindView(*entity) : nullptr;
    return view ? view->Owner().GetComponent<PortalGemsComponent>() : nullptr;
}

// Whether the whole tile around the place is in view, not just its centre. With a halfHeight of 5,
// a place 4.6 above the centre gives 4.6 + 0.5 = 5.1, so it doesn't count as seen.
bool IsSeen(const ZBCamera& camera, Vector2 place) {
    constexpr float HalfTile = 0.5f;
    const View view = camera.GetView();
    return std::abs(place.x - view.center.x) + HalfTile < view.halfHeight * view.aspect &&
           std::abs(place.y - view.center.y) + HalfTile < view.halfHeight;
}

// Moves the camera to the place. Returns immediately if the place is already visible.
Routine PanTo(ZBCamera& camera, Vector2 place, Seconds duration) {
    if (IsSeen(camera, place))
        co_return;
    camera.MoveCameraTo(place, duration.seconds);
    co_await duration; // waits by the level's clock until the camera is there
}

// Does nothing if the level view has no LevelParticles.
void Sparkle(LobbyScene& lobby, std::string_view particles, Vector2 place) {
    if (auto* effects = lobby.View().GetComponent<LevelParticles>())
        effects->Play(particles, place, OrderIn(SortingLayer::Top, 0));
}

// Does nothing without a local player, or without a view for it.
void Cheer(LobbyScene& lobby) {
    const LevelEntity* rabbit = EnvironmentOf(lobby).localPlayer;
    if (const EntityView* view = rabbit ? lobby.View().FindView(*rabbit) : nullptr)
        view->Owner().GetComponent<FigureComponent>()->ShowItself();
}

// Moves the camera to the place, unless the player has already begun to move.
Routine LookAt(LobbyScene& lobby, Vector2 place) {
    if (!lobby.Manager().IsRoundActive())
        co_await PanTo(lobby.Camera(), place, 0.6f);
}

} // namespace

void ExitPortalAction::OnCutsceneSetup(LobbyScene& lobby) {
    _comesOut = BeginInPortal(EnvironmentOf(lobby), startCoordinate, exitDirection);
}

Routine ExitPortalAction::Play(LobbyScene& lobby) {
    if (!_comesOut)
        co_return;
    co_await FixedSteps(20);
    LevelEnvironment& environment = EnvironmentOf(lobby);
    // Tested after the wait, and again after each step below, because the player's entity may be
    // gone by then.
    if (!environment.localPlayer)
        co_return;
    MovementComponentExtensions::QueueMoveByEntity(*environment.localPlayer, exitDirection, environment.localPlayer);
    // Waits one step before the first test, as the move is only queued here: a test right away
    // might find no operation and end the action too early.
    do {
        co_await NextFixedStep();
    } while (environment.localPlayer && MovementComponentExtensions::CurrentMoveOperation(environment.localPlayer));
}

// Keeps this wall closed for now. The lobby has just asked all walls to open, and a second request in the same tick
// cancels the first.
void AnimatePortalWallOpenAction::OnCutsceneSetup(LobbyScene& lobby) {
    if (const PortalWallComponent* wall = WallOf(lobby, portalId))
        EnvironmentOf(lobby).toggleSystem->QueueToggle(*wall->entity, *wall->entity);
}

Routine AnimatePortalWallOpenAction::Play(LobbyScene& lobby) {
    PortalWallComponent* wall = WallOf(lobby, portalId);
    // Looked up before anything moves: without the entry, the camera would have no place to return
    // to.
    const PortalWallComponent* entry = WallOf(lobby, transitionPortalId);
    if (!wall || !entry)
        co_return;
    ZBCamera& camera = lobby.Camera();
    co_await FixedSteps(20);
    co_await PanTo(camera, LevelEnvironment::CenterForCoordinate(wall->entity->tileObject->startCoordinate), 1);
    co_await FixedSteps(10);
    wall->OpenPortal();
    Sparkle(lobby, "VictoryParticles", wall->entity->WorldCenter());
    co_await FixedSteps(40);
    co_await PanTo(camera, LevelEnvironment::CenterForCoordinate(entry->entity->tileObject->startCoordinate), 1);
    // Comes last, when the pan back to the entry is over.
    camera.FollowRabbit();
}

void AnimatePortalGemGetAction::OnCutsceneSetup(LobbyScene& lobby) {
    // Starts the gem in "start_off", so that "get" or "get_gold" in Play() is visible as a change.
    if (PortalGemsComponent* gems = GemsOf(lobby, portalId))
        gems->Play(gemIndex, "start_off");
}

Routine AnimatePortalGemGetAction::Play(LobbyScene& lobby) {
    constexpr Seconds UntilItShines = 0.8f;
    PortalGemsComponent* gems = GemsOf(lobby, portalId);
    if (!gems || progressState == ProgressState::None)
        co_return;
    const bool isGold = progressState == ProgressState::GoldCompleted;
    co_await LookAt(lobby, WallOf(lobby, portalId)->entity->WorldCenter());
    co_await FixedSteps(5);
    lobby.PlaySound("reward_open");
    gems->Play(gemIndex, isGold ? "get_gold" : "get");
    // The particles, the cheer and the extra sound for gold are held back until 0.8 seconds into
    // the gem's animation.
    co_await UntilItShines;
    if (isGold)
        lobby.PlaySound("gold_pickup");
    Sparkle(lobby, "ItemPickupParticles", gems->PlaceOf(gemIndex));
    Cheer(lobby);
    co_await FixedSteps(10);
}

void DisplayRewardSpawnAction::OnCutsceneSetup(LobbyScene& lobby) {
    LevelEnvironment& environment = EnvironmentOf(lobby);
    LevelEntity* reward = environment.EntityWithObjectId(RealmLobbyScene::GetLevelPackRewardTileObjectId(levelPackId));
    if (!reward)
        return;
    // Cloned before the entity is removed, so that Play() has a tile object to add again.
    _reward = reward->tileObject->Clone();
    environment.RemoveEntity(*reward);
}

Routine DisplayRewardSpawnAction::Play(LobbyScene& lobby) {
    // Empty if setup found no reward to take away.
    if (!_reward)
        co_return;
    co_await LookAt(lobby, LevelEnvironment::CenterForCoordinate(_reward->startCoordinate));
    // The sound is read from the new entity, since setup has removed the old one. If none could be
    // added, no sound plays.
    if (const LevelEntity* reward = EnvironmentOf(lobby).AddLevelEntity(_reward))
        lobby.PlaySound(reward->itemComponent->pickupSound);
    co_await FixedSteps(30);
}

} // namespace warren
