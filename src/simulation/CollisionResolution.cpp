// What happens when two solid entities collide. Each collision is handled twice, once for each of them: `entity` is the
// one that runs into `other` and may have to turn back.
#include "core/VectorExtensions.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/collision/ColliderInfo.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/collision/MaterialCollision.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

using namespace MovementComponentExtensions;
using namespace RotationalMovementComponentExtensions;
using DestroyComponentExtensions::IsDestroyComponentEnabled;
using DirectionExtensions::Opposite;
using EasingComponentExtensions::IsEasingIntoPosition;
using GroundedComponentExtensions::GroundEntityToCenterTo;
using PositionalMovementComponentExtensions::HasActivePositionalMovement;

namespace {

// Whether `entity` can destroy `other`. The component of `other` decides this, so the order of the
// arguments matters.
bool CanDestroy(const LevelEntity& entity, const LevelEntity& other) {
    return IsDestroyComponentEnabled(&other) && other.destroyComponent->ShouldDestroyByEntity(entity);
}

// An entity that is stuck but can still get free doesn't count, nor does one without a grounded
// component.
bool IsStuckForGood(const LevelEntity& entity) {
    const GroundedComponent* grounded = entity.groundedComponent;
    return grounded && grounded->isStuck && !grounded->CanUnstick();
}

// Whether the other entity recoils towards the crusher.
bool IsThrownAgainst(const LevelEntity& crusher, const LevelEntity& other) {
    if (!IsRecoiling(&other) || !ColliderInfo(other).IsMovingTowards(crusher))
        return false;
    // A crusher that stands still counts as well as one that approaches. One that moves elsewhere
    // doesn't, because the two aren't closing in on each other from both sides.
    const ColliderInfo info(crusher);
    return info.IsMovingTowards(other) || !info.IsMoving();
}

// The other entity is pinned if it has no way to escape: it can't move by itself, is caught
// between two crushers, is stuck for good, or is being thrown at the crusher. One of these is
// enough.
bool IsPinnedBy(const LevelEntity& crusher, const LevelEntity& other) {
    return !IsMovementComponentEnabled(&other) || CollisionComponentExtensions::IsBetweenTwoCrushingEntities(other) ||
           IsStuckForGood(other) || IsThrownAgainst(crusher, other);
}

// Whether an entity that can't move by itself is pushing or throwing `entity`. Doesn't count `ignored`, nor entities
// that stand on `ground` or on ground linked to it.
bool HasValidMoverForGroundReversal(const LevelEntity& entity, const LevelEntity& ignored, const LevelEntity& ground) {
    const MoveOperation* move = CurrentMoveOperation(&entity);
    const LevelEntity* mover = move ? move->mover : nullptr;
    // A mover that can move by itself doesn't count, and without a current move there is no mover
    // at all.
    if (!mover || mover == &ignored || IsMovementComponentEnabled(mover))
        return false;
    const LevelEntity* moverGround = GroundEntityToCenterTo(mover, true);
    return !moverGround || !LinkableComponentExtensions::IsLinkedTo(moverGround, &ground);
}

// The direction in which the moving ground under the entity must turn back. None if it needn't.
Direction GroundReversalDirectionForEntityCollision(const LevelEntity& entity, const LevelEntity& other) {
    // The setting spares the ground only in collisions with entities that can move by themselves.
    // An obstacle that can't move still turns the ground back.
    if (entity.environment->collisionSystem->disableGroundedObjectReversal && IsMovementComponentEnabled(&other))
        return Direction::None;
    const LevelEntity* ground = GroundEntityToCenterTo(&entity, true);
    if (!HasActivePositionalMovement(ground))
        return Direction::None;

    // If the other entity has no ground under it at the moment, the entity on which it is landing
    // counts as its ground.
    const LevelEntity* otherGround = GroundEntityToCenterTo(&other, true);
    if (!otherGround)
        otherGround = CurrentLandingEntity(&other);

    // Two entities on linked ground are carried along together, so their contact is no reason to
    // turn back, unless something from outside that ground pushes or throws the other one into the
    // way. If the ground moves right towards an entity on unlinked ground, the result is left.
    const ColliderInfo info(entity);
    const bool turnsBack =
        info.IsMovingTowards(other) && (!LinkableComponentExtensions::IsLinkedTo(otherGround, ground) ||
                                        HasValidMoverForGroundReversal(other, entity, *ground));
    return turnsBack ? Opposite(info.movementDirection) : Direction::None;
}

// Whether `thrown` is about to land on the tile of a stuck entity. A stuck entity can't be thrown back, so `thrown`
// must turn back.
bool IsThrownOntoStuck(const LevelEntity& thrown, const LevelEntity& stuck) {
    return stuck.groundedComponent->isStuck && IsRecoiling(&thrown) &&
           ProjectedLandingEntity(&thrown) == CurrentLandingEntity(&stuck);
}

// Returns the pusher if its step ends in this tick. The pusher must then turn back together with the pushed entity. If
// it turned back one tick later, as usual, the two would already have passed through each other.
LevelEntity* ArrivingPusher(const LevelEntity& pushed) {
    constexpr float TicksOfAnUpdate = 2;
    const MoveOperation* push = CurrentMoveOperation(&pushed);
    LevelEntity* pusher = push && push->isBeingPushed ? push->mover : nullptr;
    // The pusher must be able to move by itself and must still be pushing this very entity. An old
    // move operation alone isn't enough.
    if (!IsMovementComponentEnabled(pusher) || !pusher->pushComponent->IsPushing(pushed))
        return nullptr;
    const MoveOperation* step = CurrentMoveOperation(pusher);
    // With 3 ticks left, the step is still under way and the pusher can turn back later as usual.
    // With 2 or fewer, or without a step that is being eased, the pusher is returned.
    const bool isUnderWay = step && step->positionEaser && step->positionEaser->TicksUntilComplete() > TicksOfAnUpdate;
    return isUnderWay ? nullptr : pusher;
}

} // namespace

// Tries the outcomes in order and stops at the first that applies. An explosion, a crushing or a
// push settles the collision, so the entity doesn't turn back as well. Only if none of them
// applies is the other entity asked whether it makes this one recoil.
void CollisionSystem::HandleCollision(LevelEntity& entity, LevelEntity& other) {
    if (!entity.collisionComponent->IsCompatibleForRecoil(other) || ExplodeEntityIfNeeded(entity, other) ||
        DestroyEntityIfPinned(entity, other) || PushEntityIfNeeded(entity, other) ||
        !other.collisionComponent->ShouldRecoilCollidingEntity(entity))
        return;

    // Plays the sounds only for a new bump. Otherwise they would start again while the same
    // contact lasts.
    if (entity.collisionComponent->IsNewBump()) {
        Cues::PlaySound(other, other.collisionComponent->recoilingOtherEntitySound);
        Cues::PlaySound(entity, entity.collisionComponent->recoiledByOtherEntitySound);
    }
    // Only queues the turn. RunQueuedReversals() carries it out after the contacts of this tick,
    // so the collisions handled after this one still see the entity moving as before.
    QueueReversal(entity, other);
}

// --- Collisions that are resolved immediately

bool CollisionSystem::ExplodeEntityIfNeeded(const LevelEntity& entity, const LevelEntity& other) {
    // Needs all three: the bomb crown, an explosion component, and another entity that this one
    // can destroy. Otherwise the collision goes on to the next check.
    if (!ItemInventoryComponentExtensions::HasCrown(&entity, ElementalType::Bomb) || !entity.explosionComponent ||
        !CanDestroy(entity, other))
        return false;
    entity.explosionComponent->Explode(false);
    return true;
}

// Returns true for a pinned entity even if its shield saves it. The crusher then doesn't turn
// back, whether or not it has an explosion component.
bool CollisionSystem::DestroyEntityIfPinned(LevelEntity& entity, LevelEntity& other) {
    if (!entity.collisionComponent->ShouldCrushIfPinned() || !CanDestroy(entity, other) ||
        !ColliderInfo(entity).IsFacing(other) || !IsPinnedBy(entity, other))
        return false;

    if (!ShieldComponentExtensions::IsShielded(&other)) {
        // Must be set before the destruction, so that whatever runs during it can already tell
        // that the entity was crushed.
        other.destroyComponent->wasCrushed = true;
        other.destroyComponent->DestroyByEntity(entity);
    } else if (entity.explosionComponent) {
        entity.explosionComponent->Explode(false);
    }
    return true;
}

// Returns false if the other entity can't be pushed or doesn't accept the move. HandleCollision()
// then lets the pusher recoil from it instead.
bool CollisionSystem::PushEntityIfNeeded(LevelEntity& entity, LevelEntity& other) {
    PushComponent* push = entity.pushComponent;
    if (!push || !other.movementComponent || !push->ShouldPushEntity(other))
        return false;
    const MoveOperationPtr move = push->MoveOperationForPush(other);
    if (!other.movementComponent->ShouldQueueMoveOperation(move.get()))
        return false;

    // The contact can last for several ticks while the push runs. If the other entity is already
    // being moved by this one, with the same type of move and in the same direction, pushing again
    // would start that move anew. The result is still true, so the pusher doesn't recoil.
    const MoveOperation* current = CurrentMoveOperation(&other);
    const bool isUnderWay = current && current->mover == &entity && current->type == move->type &&
                            current->tileDirection == move->tileDirection;
    if (!isUnderWay)
        push->Push(other, move);
    return true;
}

// The order matters: listeners are told while the item is still in the level and not yet picked
// up, and the item's entity is removed last, because the pickup still needs it.
void CollisionSystem::CollisionEnter(ItemComponent& item, CharacterComponent& character) {
    if (!character.canPickUpItems || !CollisionComponentExtensions::IsSolid(character.entity))
        return;
    onWillPickUpItem.Raise(item, character);
    item.PickUpByEntity(*character.entity);
    environment.RemoveEntity(*item.entity);
}

// --- Turning back

void CollisionSystem::QueueReversal(LevelEntity& entity, LevelEntity& reverser) {
    // The first case that fits decides, so the order sets the priority: an entity's own path comes
    // before its rotation, and both come before easing. Rotation counts only for saws. Other
    // rotating entities fall through to the later cases.
    const bool isSaw = entity.GetObstacleType() == ObstacleType::Saw;
    if (HasActivePositionalMovement(&entity)) {
        // Plans the new direction now instead of flipping it later. If an entity that moves right
        // hits two others in one tick, both reversals say left. If each flipped the direction when
        // it ran, the second would undo the first.
        const Direction direction = entity.positionalMovementComponent->CurrentDirection();
        QueuePositionalMovementReversal(entity, reverser, Opposite(direction));
    } else if (isSaw && HasActiveRotationalMovement(&entity)) {
        // The sense of rotation is planned in advance for the same reason: a second reversal in
        // the same tick asks for the same sense again.
        _reversals.push_back({.run = &CollisionSystem::ReverseRotation,
                              .entity = &entity,
                              .reverser = &reverser,
                              .isClockwise = !entity.rotationalMovementComponent->IsClockwise()});
    } else if (isSaw && HasEasingRotationalMovement(&entity)) {
        _reversals.push_back({&CollisionSystem::ReverseRotationEase, &entity, &reverser});
    } else if (IsEasingIntoPosition(&entity)) {
        QueueEaseBack(entity, reverser);
    } else if (!IsMovementComponentEnabled(&entity)) {
        // An entity that can't move by itself has no movement of its own to turn back, but the
        // ground that carries it may have to.
        _reversals.push_back({&CollisionSystem::ReverseGroundIfNeeded, &entity, &reverser});
    } else {
        QueueStepBack(entity, reverser);
    }
}

void CollisionSystem::QueuePositionalMovementReversal(LevelEntity& entity, LevelEntity& reverser,
                                                      Direction reversalDirection) {
    _reversals.push_back({&CollisionSystem::ReversePositionalMovement, &entity, &reverser, reversalDirection});
}

// Plans no direction. Recoil() passes both entities on when it runs.
void CollisionSystem::QueueRecoil(LevelEntity& entity, LevelEntity& recoiler) {
    _reversals.push_back({&CollisionSystem::Recoil, &entity, &recoiler});
}

void CollisionSystem::QueueEaseBack(LevelEntity& entity, LevelEntity& reverser) {
    const Direction direction = reverser.collisionComponent->DirectionForRecoil(entity);
    if (GroundComponentExtensions::IsGround(&entity)) {
        // Ground doesn't turn back if ground that is linked to it follows directly behind.
        const Vector2 behind = entity.WorldCenter() - DirectionExtensions::ToVector2(direction);
        const LevelEntity* follower = environment.GroundEntityAtPosition(behind);
        if (follower && LinkableComponentExtensions::IsLinkedTo(&entity, follower))
            return;
    }
    _reversals.push_back({&CollisionSystem::EaseBack, &entity, &reverser, direction});
}

// A walking entity steps back. A standing entity is carried by its ground, so the ground must turn back.
void CollisionSystem::QueueStepBack(LevelEntity& entity, LevelEntity& reverser) {
    // None means that the ground needn't turn back. In that case even a standing entity recoils by
    // itself.
    const Direction direction = GroundReversalDirectionForEntityCollision(entity, reverser);
    if (entity.movementComponent->IsMoving() || direction == Direction::None)
        QueueRecoil(entity, reverser);
    else
        _reversals.push_back({&CollisionSystem::ReverseGroundAsPlanned, &entity, &reverser, direction});
}

void CollisionSystem::ReversePositionalMovement(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser) {
    // Checks again, because the movement may have ended between queueing and now, for example
    // through an earlier reversal.
    if (!HasActivePositionalMovement(&entity))
        return;
    // Comes before the turn, so that the reverser is told while the entity still has its old
    // direction.
    WillReverseFromCollision(reverser, entity);
    entity.positionalMovementComponent->Reverse(reversal.direction);
}

void CollisionSystem::ReverseRotation(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser) {
    if (!HasActiveRotationalMovement(&entity))
        return;
    WillReverseFromCollision(reverser, entity);
    entity.rotationalMovementComponent->Reverse(reversal.isClockwise);
    // The ground is judged separately: turning the saw's rotation doesn't stop the ground from
    // carrying it on into the reverser.
    ReverseGroundIfNeeded(reversal, entity, reverser);
}

void CollisionSystem::ReverseRotationEase(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser) {
    if (!HasEasingRotationalMovement(&entity))
        return;
    WillReverseFromCollision(reverser, entity);
    entity.rotationalMovementComponent->ReverseEase();
    ReverseGroundIfNeeded(reversal, entity, reverser);
}

// Slides the entity to the tile behind the one that is nearest to it. Slides it only to the centre of the nearest tile
// if the entity was just leaving that tile, or if it is ground and other ground has taken the tile behind.
void CollisionSystem::EaseBack(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser) {
    // Another reversal in this pass, or a contact after the queueing, may have ended the easing.
    // Then there is nothing to turn back.
    if (!IsEasingIntoPosition(&entity))
        return;
    WillReverseFromCollision(reverser, entity);

    constexpr float Tolerance = 0.00001f;
    // Suppose that the way back is (-1, 0) and that the entity eases from x = 3 to x = 4. While 3
    // is still nearest, the ease ends at 3 + 1, so the entity is leaving that tile and returns to
    // 3. Once 4 is nearest, the ease no longer ends one tile ahead, so the target is 4 - 1 = 3
    // again. The tolerance absorbs rounding errors in the comparison.
    const Vector2 way = DirectionExtensions::ToVector2(reversal.direction);
    const Vector2 center = LevelEnvironment::CenterForCoordinate(*NearestCoordinate(&entity));
    const Vector2 easeEnd = entity.easingComponent->EaseEndPosition();
    const bool leavesTile = VectorExtensions::DistanceTo(easeEnd, center - way) < Tolerance;
    const bool isNextTileTaken = GroundComponentExtensions::IsGround(&entity) &&
                                 environment.moveLandingProjector->GroundEntityAtPosition(center + way, &entity);
    const Vector2 target = leavesTile || isNextTileTaken ? center : center + way;
    // An entity that is already at the target needs no new ease.
    if (VectorExtensions::EqualsWithTolerance(entity.WorldCenter(), target, 4))
        return;
    EasingComponentExtensions::QueueEaseIntoPosition(entity, target, EaseFunction::QuadraticOut);
}

void CollisionSystem::Recoil(const Reversal&, LevelEntity& entity, LevelEntity& reverser) {
    WillReverseFromCollision(reverser, entity);
    QueueRecoilByEntity(entity, reverser);
    // The roles are swapped here: the reverser is the one that was thrown, and the entity is the
    // stuck one.
    if (IsThrownOntoStuck(reverser, entity))
        QueueRecoilByEntity(reverser, entity);
    // The pusher recoils from the pushed entity, not from the reverser, which it may not even
    // touch.
    if (LevelEntity* pusher = ArrivingPusher(entity))
        QueueRecoilByEntity(*pusher, entity);
}

// Checks the direction again, because another reversal in the same pass may already have turned the ground.
void CollisionSystem::ReverseGroundAsPlanned(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser) {
    // If the plan was left because the ground moved right, but the ground has since been turned,
    // the result is no longer left. The ground then keeps its new direction instead of being
    // turned a second time.
    if (GroundReversalDirectionForEntityCollision(entity, reverser) == reversal.direction)
        ReverseGroundEntityUnder(entity, reverser, reversal.direction);
}

// Works out the direction only now, unlike ReverseGroundAsPlanned(). Ground that has already been
// turned away from the reverser gives None and is left alone.
void CollisionSystem::ReverseGroundIfNeeded(const Reversal&, LevelEntity& entity, LevelEntity& reverser) {
    const Direction direction = GroundReversalDirectionForEntityCollision(entity, reverser);
    if (direction != Direction::None)
        ReverseGroundEntityUnder(entity, reverser, direction);
}

// Call this only with a direction from GroundReversalDirectionForEntityCollision() that isn't
// None. This guarantees that there is ground under the entity and that it has an active positional
// movement.
void CollisionSystem::ReverseGroundEntityUnder(LevelEntity& entity, LevelEntity& reverser, Direction direction) {
    WillReverseFromCollision(reverser, entity);
    GroundEntityToCenterTo(&entity, true)->positionalMovementComponent->Reverse(direction);
}

// --- Events, particles and sounds

void CollisionSystem::WillReverseFromCollision(LevelEntity& reverser, LevelEntity& entity) {
    // The reverser is told about every reversal, but particles and sounds follow only for a new
    // bump. An entity that is turned back repeatedly during one contact would otherwise repeat
    // them.
    reverser.collisionComponent->WillCauseMovementReversal(entity);
    if (!entity.collisionComponent->IsNewBump())
        return;
    OnMaterialCollision(reverser, entity.WorldCenter(), entity.tileObject->materialType,
                        reverser.tileObject->materialType);
    if (!reverser.collisionComponent->ignoreCollisionParticle)
        reverser.collisionComponent->DisplayCollisionParticles(entity);
}

// Particles and sound have separate switches on the reverser, so one can be shown or played
// without the other.
void CollisionSystem::OnMaterialCollision(const LevelEntity& reverser, Vector2 position, MaterialType a,
                                          MaterialType b) {
    const MaterialCollision collision = MaterialCollisionOf(a, b);
    if (!reverser.collisionComponent->ignoreMaterialCollisionParticle) {
        const Rect bounds = environment.overlapWorld.Bounds(reverser.mainCollider->Id());
        // Takes the point of the reverser's bounds that is nearest to the entity's centre. With
        // bounds from (2, 0) to (3, 1) and a centre at (1.5, 0.5), this is (2, 0.5), on the left
        // edge. A centre inside the bounds stays as it is.
        const Vector2 nearest = VectorExtensions::Clamp(position, {bounds.x, bounds.y},
                                                        {bounds.x + bounds.width, bounds.y + bounds.height});
        // Shows the particles a little above the contact point for objects, and a little below it for ground.
        const float height = GroundComponentExtensions::IsGround(&reverser) ? -0.1f : 0.1f;
        Cues::Tell(Cue::Kind::Particles, reverser, collision.particles, nearest + Vector2{0, height});
    }
    if (!reverser.collisionComponent->ignoreMaterialCollisionSound)
        Cues::PlaySound(reverser, collision.sound);
}

} // namespace warren
