/*
 * Reacts to the stages of a step: it will start, did start, and then either is cancelled or will
 * complete and did complete. Cancelling and completing both pass through MoveOperationDidEnd,
 * which settles pushes, idling, triggers, fire and followers. The stages share _holeLocks, which
 * reserves a hole and its partner for one entity from the moment a step towards it is about to
 * start.
 */
#include "simulation/MovementSystem.h"

#include "level/GameState.h"
#include "simulation/CollisionSystem.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MusicNotes.h"
#include "simulation/PushSystem.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/HoleComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MoveAnimationComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/OffGround.h"

#include <algorithm>

namespace warren {

namespace {

constexpr std::string_view SlipSound = "slip";

// Null if the hole has no linkableComponent.
LevelEntity* PartnerOf(const LevelEntity& hole) {
    return hole.linkableComponent ? hole.linkableComponent->NextLinkedEntity() : nullptr;
}

// Affects only characters, and only during a recoil; other steps leave the status as it is.
void SetStunned(const LevelEntity& entity, const MoveOperation& operation, bool isStunned) {
    if (operation.type == MoveOperation::Type::Recoil && entity.characterComponent)
        entity.characterComponent->SetStatus(isStunned ? CharacterComponent::Status::Stunned
                                                       : CharacterComponent::Status::None);
}

// Lets a burning entity set fire to spikes that it walks onto. Contacts between the two may have been ignored until
// now.
void ListenForBurningSpikes(const LevelEntity& entity, const LevelEntity* landing) {
    if (!BurnableComponentExtensions::IsBurning(&entity))
        return;
    const LevelEntity* spikes =
        landing ? landing->groundComponent->GroundedObstacleOfType(ObstacleType::Spikes) : nullptr;
    // The spikes must be able to burn and be hurt by it, otherwise there is no contact worth
    // listening for.
    if (spikes && spikes->burnableComponent && spikes->burnableComponent->isHurtByEffect)
        entity.environment->collisionSystem->ListenForCollision(spikes->mainCollider, entity.mainCollider);
}

// Whether the entity must not idle yet: it cools down, or it is a snowman that rolls on to the next tile of its charge.
bool MustNotIdleAfterStep(const LevelEntity& entity) {
    return CooldownComponentExtensions::IsCoolingDown(&entity) ||
           (entity.attackComponent && entity.attackComponent->isAttacking &&
            entity.movementComponent->queuedMoveOperation);
}

void ComeToRest(const LevelEntity& entity, const MoveOperation& operation) {
    // An entity that is frozen, destroyed or still slipping keeps both its animation and its
    // status.
    if (!entity.skeletonAnimationComponent || FreezableComponentExtensions::IsAnimationFrozen(&entity) ||
        DestroyComponentExtensions::IsDestroyed(&entity) || MovementComponentExtensions::IsSlipping(&entity))
        return;
    SetStunned(entity, operation, false);
    // The stun has ended by now, but the idle animation also waits for attempts to unstick, for a
    // cooldown and for the next step of a charge.
    if (!entity.groundedComponent->IsAttemptingToUnstick() && !MustNotIdleAfterStep(entity))
        entity.skeletonAnimationComponent->PlayIdleAnimation();
}

void TriggerLanding(LevelEntity& entity, const LevelEntity& landing) {
    if (landing.triggerComponent && landing.triggerComponent->ShouldTriggerByEntity(entity))
        landing.triggerComponent->TriggerByEntity(entity);
}

// Fire spreads either from the ground to the entity or the other way round, but never both.
void SpreadFire(LevelEntity& entity, LevelEntity& landing) {
    if (entity.burnableComponent && entity.burnableComponent->ShouldAffectByEntity(landing))
        entity.burnableComponent->QueueAffectByEntity(landing);
    else if (landing.burnableComponent && landing.burnableComponent->ShouldAffectByEntity(entity))
        landing.burnableComponent->QueueAffectByEntity(entity);
}

} // namespace

void MovementSystem::ResetSystem() {
    // Locks don't carry over into another round.
    _holeLocks.clear();
}

void MovementSystem::MoveOperationWillStart(LevelEntity& entity, MoveOperation& operation) {
    onMoveOperationWillStart.Raise(entity, operation);
    // A recoil can hit an entity that is still spawning. Its spawn is completed first, before the
    // step starts.
    if (operation.type == MoveOperation::Type::Recoil && entity.skeletonAnimationComponent &&
        entity.skeletonAnimationComponent->isSpawning)
        entity.skeletonAnimationComponent->OnSpawnComplete();

    const LevelEntity* landing = operation.ProjectedLandingEntity();
    // Locks the hole before the step starts, so that it counts as taken while the entity is on its
    // way. An existing lock stays with its owner.
    if (LevelEntity* hole = HoleExtensions::GetHoleEntity(landing); hole && !IsHoleLocked(*hole))
        LockHole(hole, &entity);
    ListenForBurningSpikes(entity, landing);
}

void MovementSystem::MoveOperationDidStart(LevelEntity& entity, MoveOperation& operation) {
    onMoveOperationDidStart.Raise(entity, operation);
    // A frozen entity gets no move animation, stun or slip sound, but the listeners have been told
    // about the step.
    if (FreezableComponentExtensions::IsAnimationFrozen(&entity))
        return;
    if (entity.moveAnimationComponent)
        entity.moveAnimationComponent->PlayAnimation(*entity.movementComponent, operation);
    SetStunned(entity, operation, true);
    if (operation.type == MoveOperation::Type::Slip)
        Cues::Tell(Cue::Kind::LoopingSound, entity, SlipSound);
}

void MovementSystem::MoveOperationDidCancel(LevelEntity& entity, MoveOperation& operation) {
    MoveOperationDidEnd(entity, operation);
    // Unlocks the hole in which the cancelled step would have ended, so that others can use it.
    LevelEntity* hole = HoleExtensions::GetHoleEntity(operation.ProjectedLandingEntity());
    // The hole may be locked by another entity, whose lock must survive this cancellation.
    if (hole && IsHoleLockedBy(*hole, entity))
        UnlockHole(hole);
    // Switches the attack's sensor off, because the step that it belonged to no longer takes
    // place.
    if (entity.attackComponent && entity.attackComponent->destroySensor)
        entity.attackComponent->destroySensor->Owner().SetActive(false);
    if (operation.type == MoveOperation::Type::Slip)
        RemoveSlipSoundForEntity(entity);
}

void MovementSystem::MoveOperationWillComplete(LevelEntity& entity, MoveOperation& operation) {
    // The sound goes on if another slip follows, so it doesn't break off between tiles.
    if (operation.type == MoveOperation::Type::Slip && !operation.ShouldSlipOnComplete())
        RemoveSlipSoundForEntity(entity);
    onMoveOperationWillComplete.Raise(entity, operation);
    MusicNotes::PlayNoteIfNeeded(operation.ProjectedLandingEntity());
}

void MovementSystem::MoveOperationDidComplete(LevelEntity& entity, MoveOperation& operation) {
    // Only ground touched by the local player is recorded, and only when a step completes, not
    // when it is cancelled.
    if (&entity == environment.localPlayer)
        RememberTouchedGround(MovementComponentExtensions::CurrentLandingEntity(&entity));
    // Comes before the common ending, which looks up the current landing afresh and so works with
    // whatever this has changed.
    if (OffGround::ShouldHandleOffGroundInteraction(entity))
        OffGround::HandleOffGroundInteraction(entity);
    MoveOperationDidEnd(entity, operation);
}

void MovementSystem::RememberTouchedGround(const LevelEntity* landing) {
    if (GroundComponentExtensions::IsGroundObject(landing) && !DestroyComponentExtensions::IsDestroyed(landing))
        environment.gameState->playerGroundIdsTouched.insert(landing->Id());
}

void MovementSystem::MoveOperationDidEnd(LevelEntity& entity, MoveOperation& operation) {
    if (entity.pushComponent)
        environment.pushSystem->QueuePushComplete(&entity);
    // Off the ground there is nothing to rest on, trigger or catch fire from. The follower and the
    // hole are still dealt with below.
    if (LevelEntity* landing = MovementComponentExtensions::CurrentLandingEntity(&entity)) {
        ComeToRest(entity, operation);
        TriggerLanding(entity, *landing);
        SpreadFire(entity, *landing);
    }
    environment.followSystem->QueueFollowerForUpdate(entity);
    // Unlocks the hole that the step has left, not the one it has reached. If A and B are linked
    // to each other, a step into A locks both, and they stay locked when it completes. A later
    // step that starts from B unlocks both when it ends.
    UnlockHole(HoleExtensions::GetHoleEntity(operation.FromLandingEntity()));
}

// Adds locks without looking for existing ones, so the caller checks IsHoleLocked first. The
// partner is locked for the same entity, so that nobody else enters from the other side.
void MovementSystem::LockHole(LevelEntity* hole, LevelEntity* lockingEntity) {
    if (!hole || !lockingEntity)
        return;
    _holeLocks.push_back({hole, lockingEntity});
    if (LevelEntity* partner = PartnerOf(*hole))
        _holeLocks.push_back({partner, lockingEntity});
}

void MovementSystem::UnlockHole(LevelEntity* hole) {
    if (!hole)
        return;
    const LevelEntity* partner = PartnerOf(*hole);
    // Removes the locks of the hole and its partner, whoever holds them, so a caller who must
    // respect the owner asks IsHoleLockedBy first. Locks whose hole no longer exists are cleared
    // along the way.
    std::erase_if(_holeLocks, [hole, partner](const HoleLock& lock) {
        const LevelEntity* locked = lock.hole.Get();
        return !locked || locked == hole || locked == partner;
    });
}

// The pointer leads into _holeLocks, so it must be used before a lock is added or removed.
const MovementSystem::HoleLock* MovementSystem::FindLock(const LevelEntity& hole) const {
    const auto lock = std::ranges::find(_holeLocks, &hole, [](const HoleLock& l) { return l.hole.Get(); });
    return lock == _holeLocks.end() ? nullptr : &*lock;
}

bool MovementSystem::IsHoleLocked(const LevelEntity& hole) const {
    return FindLock(hole) != nullptr;
}

bool MovementSystem::IsHoleLockedBy(const LevelEntity& hole, const LevelEntity& other) const {
    const HoleLock* lock = FindLock(hole);
    return lock && lock->lockingEntity.Get() == &other;
}

// Also frees the partner holes, because LockHole stores the same entity with them.
void MovementSystem::UnlockHolesLockedBy(const LevelEntity& entity) {
    std::erase_if(_holeLocks, [&entity](const HoleLock& lock) { return lock.lockingEntity.Get() == &entity; });
}

void MovementSystem::RemoveSlipSoundForEntity(const LevelEntity& entity) {
    // Names the same entity and sound as the cue that started the loop in MoveOperationDidStart.
    Cues::Tell(Cue::Kind::EndOfLoopingSound, entity, SlipSound);
}

} // namespace warren
