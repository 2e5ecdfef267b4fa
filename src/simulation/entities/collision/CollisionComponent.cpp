/*
 * Turns the contacts of an entity into effects, and answers whether and where it throws another
 * entity back. OnContact filters each contact and passes it to CollisionEnter, CollisionStay or
 * CollisionExit, which queue effects and hand the pair to the collision system of the environment.
 * The recoil methods only answer questions, apart from WillCauseMovementReversal, which may start
 * an attack. The functions at the end collect the entities in contact, which include those that
 * share the same ground.
 */
#include "simulation/entities/collision/CollisionComponent.h"

#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/collision/RecoilRule.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace warren {

using namespace MovementComponentExtensions;
using DirectionExtensions::Opposite;

namespace {

// Whether the player moves or pushes the entity. Each such collision is heard, because the player pressed a key for it.
bool IsMovedByPlayer(const LevelEntity& entity) {
    // Only steps of type Move count, so a recoil isn't taken for a key press. Without a local
    // player the answer is false.
    const MoveOperation* step = CurrentMoveOperation(&entity);
    const LevelEntity* player = entity.environment->localPlayer;
    return step && step->type == MoveOperation::Type::Move && (&entity == player || (player && step->mover == player));
}

} // namespace

const Record<CollisionComponent>& CollisionComponent::Settings() {
    static const Record<CollisionComponent> Fields = {
        Component::Settings(),
        {"isSolid", &CollisionComponent::isSolid},
        {"isCrushEnabled", &CollisionComponent::isCrushEnabled},
        {"ignoreCollisionParticle", &CollisionComponent::ignoreCollisionParticle},
        {"ignoreMaterialCollisionParticle", &CollisionComponent::ignoreMaterialCollisionParticle},
        {"ignoreMaterialCollisionSound", &CollisionComponent::ignoreMaterialCollisionSound},
        {"recoilingOtherEntitySound", &CollisionComponent::recoilingOtherEntitySound},
        {"recoiledByOtherEntitySound", &CollisionComponent::recoiledByOtherEntitySound},
    };
    return Fields;
}

void CollisionComponent::OnCreate() {
    // OnPool restores this value, because isCrushEnabled can change while the entity is in use.
    _isCrushEnabledByDefault = isCrushEnabled;
    if (entity->destroyComponent)
        entity->destroyComponent->onDidDestroy.AddForever([this](LevelEntity*, LevelEntity&) { LeaveContacts(); });
}

void CollisionComponent::OnPool() {
    isCrushEnabled = _isCrushEnabledByDefault;
    // Makes the first bump after reuse count as new.
    _lastBumpTick = LongAgo;
}

float CollisionComponent::ColliderRadius() const {
    constexpr float UsualRadius = 0.3f;
    const ColliderComponent* collider = entity->mainCollider;
    // A collider of size zero is a circle with its own radius. A box or a missing collider gets
    // the usual radius.
    return collider && collider->size == Vector2() ? collider->radius : UsualRadius;
}

std::vector<LevelEntity*> CollisionComponent::EntitiesInContact() const {
    std::vector<LevelEntity*> found;
    found.reserve(8); // enough for most cases
    CollisionComponentExtensions::FindEntitiesInContact(entity, found);
    return found;
}

std::vector<LevelEntity*> CollisionComponent::EntitiesInContact(ObstacleType type) const {
    std::vector<LevelEntity*> found = EntitiesInContact();
    std::erase_if(found, [type](const LevelEntity* other) { return other->GetObstacleType() != type; });
    return found;
}

bool CollisionComponent::ShouldHandleCollisionEvent(const LevelEntity& other) const {
    return other.collisionComponent && !DestroyComponentExtensions::IsDestroyed(&other);
}

bool CollisionComponent::ShouldHandleCollisionStay(const LevelEntity& other) const {
    return ShouldHandleCollisionCheck(other);
}

bool CollisionComponent::ShouldHandleCollisionCheck(const LevelEntity& other) const {
    // Both sides have to accept the contact. The second call also rules it out if this entity is
    // destroyed.
    return ShouldHandleCollisionEvent(other) && other.collisionComponent->ShouldHandleCollisionEvent(*entity);
}

bool CollisionComponent::IsCompatibleForRecoil(const LevelEntity& other) const {
    const CollisionComponent* collision = other.collisionComponent;
    // The component of the hole decides, with the roles swapped.
    if (other.holeComponent && collision)
        return collision->IsCompatibleForRecoil(*entity);
    if (!IsEnabled() || !isSolid || !collision || !collision->isSolid ||
        DestroyComponentExtensions::IsDestroyed(entity) || DestroyComponentExtensions::IsDestroyed(&other))
        return false;
    // Ground only recoils from ground, and flat entities only from flat ones.
    if (GroundComponentExtensions::IsGround(entity) != GroundComponentExtensions::IsGround(&other) ||
        FlatnessComponentExtensions::IsFlat(entity) != FlatnessComponentExtensions::IsFlat(&other))
        return false;
    // An attack that is already queued, in either direction, rules out the recoil.
    return !(entity->attackComponent && entity->attackComponent->IsQueuedToDestroyEntity(other)) &&
           !(other.attackComponent && other.attackComponent->IsQueuedToDestroyEntity(*entity));
}

bool CollisionComponent::ShouldRecoilCollidingEntity(LevelEntity& other) const {
    return IsCompatibleForRecoil(other) && ShouldRecoil(*entity, other);
}

// Finds the direction in which this entity throws the other one; None means that it isn't thrown.
// The first case that applies wins, so the special cases for entities that share a landing place
// have to stay above the general ones.
Direction CollisionComponent::DirectionForRecoil(const LevelEntity& other) const {
    if (IsMovingInOrOutHole(&other))
        return Direction::None;

    const LevelEntity* landing = CurrentLandingEntity(&other);
    // Both are about to land on the same ground. The null check is needed, because two entities
    // without a landing place would compare as equal.
    if (landing && landing == CurrentLandingEntity(entity) && !entity->IsMovingAwayFrom(other)) {
        // Throws one of the two entities ahead if both came from the same direction. Otherwise both would be thrown
        // back in the same direction forever.
        if (entity->WorldCenter() == other.WorldCenter() && CurrentDirection(other) == CurrentDirection(*entity) &&
            PrecedesByCoordinate(*entity, other))
            return CurrentDirection(other);
        // The other entity is thrown ahead if this one moves towards it. Otherwise it goes back
        // where it came from, for example south if it was moving north.
        return entity->IsMovingTowards(other) ? entity->DirectionTowards(other) : Opposite(CurrentDirection(other));
    }
    // Throws the other entity back to the tile that it came from, although this entity is moving there, too.
    if (landing == FromLandingEntity(entity) && entity->IsMovingAwayFrom(other) && other.movementComponent) {
        const MoveOperationPtr& last = other.movementComponent->lastMoveOperation;
        // For example, if this entity moves west and the last step of the other one went east, the
        // other one returns west.
        if (last && last->tileDirection == Opposite(entity->MovingDirection()))
            return entity->MovingDirection();
    }
    // IsBetweenEndsOfMove needs a current move operation, so the recoil has to be tested first.
    if (IsRecoiling(entity) && IsBetweenEndsOfMove(other))
        return Opposite(CurrentDirection(other));
    // In all remaining cases, a step that is already under way isn't interrupted.
    if (CurrentMoveOperation(&other))
        return Direction::None;
    if (EasingComponentExtensions::IsEasingIntoPosition(&other) ||
        PositionalMovementComponentExtensions::HasActivePositionalMovement(&other))
        return Opposite(other.MovingDirection());
    // The other entity isn't moving by itself, so it is pushed straight away from this one.
    return entity->DirectionTowards(other);
}

// Whether the other entity lies between the start and the end of the current move. For example,
// with a move from x = 1 to x = 3, an entity at x = 2 sees the ends in the west and the east:
// true. At x = 4 it sees both in the west: false. Requires a current move operation; one without
// an ease gives false.
bool CollisionComponent::IsBetweenEndsOfMove(const LevelEntity& other) const {
    const auto& ease = CurrentMoveOperation(entity)->positionEaser;
    return ease && other.DirectionTowards({ease->start.x, ease->start.y}) ==
                       Opposite(other.DirectionTowards({ease->end.x, ease->end.y}));
}

void CollisionComponent::WillCauseMovementReversal(LevelEntity& other) {
    // An enemy that follows others uses the moment to attack, before the other entity learns who
    // reverses it.
    if (entity->followComponent && entity->attackComponent && entity->attackComponent->ShouldAttackEntity(other))
        entity->attackComponent->AttackInDirection(entity->DirectionTowards(other));
    if (other.collisionComponent)
        other.collisionComponent->onWillBeReversedByEntity.Raise(*entity);
}

bool CollisionComponent::IsNewBump() {
    constexpr float MinDistance = 0.8f; // how far the entity must have moved since its last bump, in tiles
    constexpr int TicksToForgetBump = 32;
    const int tick = entity->environment->gameplayTick;
    // The answer is found once per tick and then reused. A second call in the same tick would
    // otherwise see 0 ticks since the last bump.
    if (tick != _lastBumpTick) {
        const int ticks = tick - _lastBumpTick;
        const Vector2 step = entity->positionTracker->LastFrameTranslation();
        // The distance is estimated from the last step. For example, at 0.05 tiles per tick, a
        // bump after 10 ticks (0.5 tiles) isn't new, but one after 20 ticks (1 tile) is. After
        // more than 32 ticks, the distance doesn't matter.
        _isNewBump = ticks > TicksToForgetBump ||
                     std::hypot(step.x, step.y) * static_cast<float>(ticks) > MinDistance || IsMovedByPlayer(*entity);
    }
    // Also set for bumps that aren't new, so an entity that trembles against another one doesn't
    // count as bumping anew after 32 ticks.
    _lastBumpTick = tick;
    return _isNewBump;
}

void CollisionComponent::OnContact(CollisionPhase phase, LevelEntity& other) {
    // Not filtered, so that a contact also ends if the other entity has been destroyed in the
    // meantime.
    if (phase == CollisionPhase::Exit)
        CollisionExit();
    else if (!ShouldHandleCollisionCheck(other))
        return;
    else if (phase == CollisionPhase::Enter)
        CollisionEnter(other);
    else
        CollisionStay(other);
}

void CollisionComponent::CollisionEnter(LevelEntity& other) {
    // Listeners hear of the contact before any effect is queued.
    onCollisionEnter.Raise(other);

    for (EffectComponent* effect : EffectComponentExtensions::EffectComponents(other)) {
        if (!effect)
            continue;
        // The effects belong to the other entity, and this one causes them. They are only queued
        // here.
        if (effect->ShouldAffectByEntity(*entity))
            effect->QueueAffectByEntity(*entity);
        else
            effect->DisplayImmuneMessageIfNeeded(*entity);
    }

    CollisionSystem& collisions = *entity->environment->collisionSystem;
    // Only the item's side of the contact takes this path; the character's side uses the general
    // one.
    if (other.characterComponent && entity->itemComponent && entity->kind.IsItem())
        collisions.CollisionEnter(*entity->itemComponent, *other.characterComponent);
    else
        collisions.CollisionEnter(*entity, other);
}

void CollisionComponent::CollisionStay(LevelEntity& other) {
    entity->environment->collisionSystem->CollisionStay(*entity, other);
}

void CollisionComponent::CollisionExit() {
    EffectComponentExtensions::QueueAffectByTouchingEntitiesIfNeeded(*entity, nullptr);
}

// Tells all entities that touch this one that the contact has ended. A destroyed entity must do this itself, because it
// leaves the level before the collision system could detect the end.
void CollisionComponent::LeaveContacts() const {
    for (const LevelEntity* other : EntitiesInContact()) {
        // Entities that are no longer active are skipped. The list is a copy, so it stays intact
        // whatever the calls change.
        if (other->Owner().IsActive() && other->collisionComponent)
            other->collisionComponent->CollisionExit();
    }
}

namespace CollisionComponentExtensions {

namespace {

void AddOnce(std::vector<LevelEntity*>& entities, LevelEntity* entity) {
    // The same entity can be found both by its collider and by its ground.
    if (std::ranges::find(entities, entity) == entities.end())
        entities.push_back(entity);
}

void AddGroundedOn(const LevelEntity& ground, const LevelEntity* except, std::vector<LevelEntity*>& found) {
    // Without an exception (null), all entities on the ground are added.
    for (LevelEntity* grounded : ground.groundComponent->GroundedEntities()) {
        if (grounded != except)
            AddOnce(found, grounded);
    }
}

} // namespace

bool IsSolid(const LevelEntity* entity) {
    return entity && entity->collisionComponent && entity->collisionComponent->isSolid;
}

bool IsBetweenTwoCrushingEntities(const LevelEntity& entity) {
    // One bit per direction, so several entities that face the same way count once.
    const auto bit = [](Direction direction) { return 1u << static_cast<unsigned>(direction); };
    std::vector<LevelEntity*> found;
    FindEntitiesInContact(&entity, found);

    unsigned facings = 0;
    for (const LevelEntity* other : found) {
        if (other->collisionComponent && other->collisionComponent->ShouldCrushIfPinned())
            facings |= bit(FacingDirection(*other));
    }
    // Three different directions out of four always include an opposite pair. With two, only north
    // and south or east and west pin the entity; north and east leave it a way out.
    return std::popcount(facings) > 2 || facings == (bit(Direction::North) | bit(Direction::South)) ||
           facings == (bit(Direction::East) | bit(Direction::West));
}

void FindEntitiesInContact(const LevelEntity* entity, std::vector<LevelEntity*>& found) {
    FindEntitiesInContact(entity ? entity->mainCollider : nullptr, found);
}

void FindEntitiesInContact(const ColliderComponent* collider, std::vector<LevelEntity*>& found) {
    // Cleared even if there is no collider, so callers can reuse a list without keeping old
    // results.
    found.clear();
    if (!collider || !collider->IsInWorld())
        return;
    const LevelEntity* entity = collider->entity;
    entity->environment->collisionSystem->FindTouching(*collider, found);
    // A sensor only reports overlaps. The ground rules below are for bodies.
    if (collider->IsSensor())
        return;

    // Entities on the same ground count as touching, even if their colliders don't overlap.
    if (LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false)) {
        AddOnce(found, ground);
        AddGroundedOn(*ground, entity, found);
    }
    // An entity that is ground itself also touches everything that stands on it.
    if (entity->groundComponent)
        AddGroundedOn(*entity, nullptr, found);
}

} // namespace CollisionComponentExtensions

} // namespace warren
