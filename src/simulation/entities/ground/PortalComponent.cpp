/*
 * Treats a move that lands on the portal's ground as an entry if the portal is open, and as a
 * refusal if it is closed and the local player walked there. Both are decided just before the move
 * completes, through subscriptions that last from OnUnpooled to OnPool. An entry ends the round if
 * the portal is an end goal and the mover is the local player. Open must also look for a player
 * who is already waiting, since no move would complete for that player.
 */
#include "simulation/entities/ground/PortalComponent.h"

#include "engine/Record.h"
#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

using namespace EntityAnimationExtensions;

const Record<PortalComponent>& PortalComponent::Settings() {
    static const Record<PortalComponent> Fields = {
        Component::Settings(),
        {"isEndGoal", &PortalComponent::isEndGoal},
        {"disableRemove", &PortalComponent::disableRemove},
        {"openSound", &PortalComponent::openSound},
        {"idleSound", &PortalComponent::idleSound},
        {"onEnterSound", &PortalComponent::onEnterSound},
        {"closedSound", &PortalComponent::closedSound},
    };
    return Fields;
}

void PortalComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // Set before the early return, so the state is also valid outside a level.
    // OnEnvironmentSetUpComplete may still close the portal afterwards.
    _isClosed = !entity->StartsOn();
    if (!entity->IsInEnvironment())
        return;

    constexpr int EnterDurationInTimeScaledTicks = 8;
    MovementSystem& movementSystem = *entity->environment->movementSystem;
    _willStart = movementSystem.onMoveOperationWillStart.Add([this](LevelEntity&, MoveOperation& operation) {
        // A step onto a closed portal keeps its normal duration.
        if (IsEnteringPortal(operation))
            operation.timeScaledTickDuration = EnterDurationInTimeScaledTicks;
    });
    _willComplete =
        movementSystem.onMoveOperationWillComplete.Add([this](LevelEntity& mover, MoveOperation& operation) {
            // An entry needs an open portal and a refusal a closed one, so a move gets only one
            // reaction unless something closes the portal during OnEntered.
            if (IsEnteringPortal(operation))
                OnEntered(mover);
            RefuseIfClosed(mover, operation);
        });
    Cues::Tell(Cue::Kind::LoopingSound, *entity, idleSound);
}

void PortalComponent::OnPool() {
    _willStart.End();
    _willComplete.End();
    // Listeners are dropped too, so they have to subscribe again after each reuse.
    onEntityEntered.Clear();
    Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, idleSound);
}

void PortalComponent::OnEnvironmentSetUpComplete() {
    if (entity->environment->Definition().ObjectCountByName().Find("gem_portal"))
        Close();
}

void PortalComponent::Open() {
    _isClosed = false;
    Cues::PlaySound(*entity, openSound);
    Cues::Tell(Cue::Kind::LoopingSound, *entity, idleSound);
    SetSkeletonAnimation(*entity, AnimationTrack::Primary, "spawn");
    // A portal that isn't an end goal ignores a waiting player and reacts to the next move onto
    // it.
    if (isEndGoal)
        TakeWaitingPlayer();
}

// Lets in a player who already stood here when another entity opened the portal.
void PortalComponent::TakeWaitingPlayer() {
    LevelEntity* player = entity->environment ? entity->environment->localPlayer : nullptr;
    const LevelEntity* ground = entity->groundedComponent->groundEntityToCenterTo;
    // A moving player is left out: if the move lands here, its completion leads to OnEntered
    // anyway, and the player would enter twice.
    if (player && ground && !player->isMoving && !DestroyComponentExtensions::IsDestroyed(player) &&
        GroundedComponentExtensions::GroundEntityToCenterTo(player, false) == ground)
        OnEntered(*player);
}

void PortalComponent::Close() {
    _isClosed = true;
    Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, idleSound);
    ResetSkeleton(*entity);
}

bool PortalComponent::IsEnteringPortal(const MoveOperation& operation) const {
    const LevelEntity* ground = entity->groundedComponent->groundEntityToCenterTo;
    return IsOpen() && ground && operation.ProjectedLandingEntity() == ground;
}

void PortalComponent::OnEntered(LevelEntity& other) {
    // Stops the entity from walking on. A listener of onEntityEntered can still queue a new move,
    // because that event is raised last.
    other.movementComponent->queuedMoveOperation = nullptr;
    Cues::PlaySound(*entity, onEnterSound);
    const bool isPlayer = &other == entity->environment->localPlayer;
    if (!isPlayer)
        Cues::SpawnParticles(*entity, "PortalEnterParticles"); // so that the player sees where the entity has gone
    if (isEndGoal) {
        if (isPlayer)
            EndRound(other);
        // Put off until after the tick, so the entity is still in the level when the event below
        // is raised. The local player is removed in the same way as others.
        entity->environment->RemoveEntityAfterTick(other);
    }
    onEntityEntered.Raise(other);
}

// Reacts only if the player has walked here, not if the player was thrown back onto this tile.
void PortalComponent::RefuseIfClosed(const LevelEntity& other, const MoveOperation& operation) const {
    const LevelEntity* ground = entity->groundedComponent->groundEntityToCenterTo;
    if (IsOpen() || &other != entity->environment->localPlayer || !ground ||
        operation.ProjectedLandingEntity() != ground || operation.FromLandingEntity() == ground)
        return;
    Cues::PlaySound(*entity, closedSound);
    Cues::Tell(Cue::Kind::Shake, *entity, "closed");
    SetSkeletonAnimation(*entity, AnimationTrack::Blink, "closed");
}

void PortalComponent::EndRound(LevelEntity& player) {
    EffectComponentExtensions::ClearEffects(player);
    player.SetVulnerable(false);
    player.movementComponent->skipUpdates = false; // otherwise the player would never finish the step into the portal
    entity->environment->gameState->OnEndPortalReached(this);

    Cues::SpawnParticles(*entity, "PortalWinParticles");
    // Only the sound and the look change here; _isClosed isn't touched.
    if (!disableRemove) {
        Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, idleSound);
        SetSkeletonAnimation(*entity, AnimationTrack::Secondary, "close");
    }
}

void PortalComponent::RejectPlayerFromPortal(LevelEnvironment& environment) {
    LevelEntity* player = environment.localPlayer;
    if (!player || !player->movementComponent)
        return;
    const MovementComponent& movement = *player->movementComponent;
    const MoveOperationPtr& current = movement.CurrentMoveOperation();
    // An operation without a direction doesn't tell where the player came from, so it counts as
    // standing still.
    const bool isMoving = current && current->tileDirection != Direction::None;
    // A player who is walking right is sent left. Once that step is over, the last move gives the
    // same answer. If there is neither, the direction is None.
    const MoveOperationPtr& wayIn = isMoving ? current : movement.lastMoveOperation;
    const Direction direction = wayIn ? wayIn->tileDirection : Direction::None;
    MovementComponentExtensions::QueueMoveByEntity(*player, DirectionExtensions::Opposite(direction), player);
}

} // namespace warren
