#pragma once

#include "core/Direction.h"
#include "level/MaterialType.h"
#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"
#include "simulation/entities/collision/IContactListener.h"

#include <vector>

namespace warren {

class CharacterComponent;
class ColliderComponent;
class EntityComponent;
class ItemComponent;
struct ColliderId;
struct Contact;

// Finds the contacts of the tick, notifies the components that listen, and decides what happens when two solid entities
// collide: one explodes, crushes or pushes the other, or turns back.
//
// Entities turn back only after all collisions have been handled, so that each collision is judged by how
// the entities moved before.
class CollisionSystem final : public ISyncedUpdatableSystem {
public:
    // If true, moving ground doesn't turn back when an entity on it runs into another entity that can move.
    bool disableGroundedObjectReversal = false;

    Event<ItemComponent&, CharacterComponent&> onWillPickUpItem;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    // Ignores contacts between the two colliders until one of them leaves the level or ListenForCollision() is called.
    // Both functions do nothing if a collider is null.
    void IgnoreCollision(const ColliderComponent* a, const ColliderComponent* b);
    void ListenForCollision(const ColliderComponent* a, const ColliderComponent* b);

    // Replaces the contents of `found` with the entities whose bodies touch the collider.
    void FindTouching(const ColliderComponent& collider, std::vector<LevelEntity*>& found);

    // -- Collisions of solid entities (CollisionResolution.cpp)

    // Handles the collision from the side of `entity`. There is a second call for `other`.
    void CollisionEnter(LevelEntity& entity, LevelEntity& other) { HandleCollision(entity, other); }
    void CollisionStay(LevelEntity& entity, LevelEntity& other) { HandleCollision(entity, other); }
    // Makes the character pick up the item.
    void CollisionEnter(ItemComponent& item, CharacterComponent& character);

    // Each function returns true if it has resolved the collision.
    bool ExplodeEntityIfNeeded(const LevelEntity& entity, const LevelEntity& other);
    bool DestroyEntityIfPinned(LevelEntity& entity, LevelEntity& other);
    bool PushEntityIfNeeded(LevelEntity& entity, LevelEntity& other);

    void QueuePositionalMovementReversal(LevelEntity& entity, LevelEntity& reverser, Direction reversalDirection);
    void QueueRecoil(LevelEntity& entity, LevelEntity& recoiler);

    // Call this when `reverser` makes `entity` turn back. Notifies both, and shows particles.
    void WillReverseFromCollision(LevelEntity& reverser, LevelEntity& entity);
    // Shows particles and plays the sound for two colliding materials. The particles appear where `reverser` is nearest
    // to `position`. `reverser` is usually the entity that makes the other one turn back.
    void OnMaterialCollision(const LevelEntity& reverser, Vector2 position, MaterialType a, MaterialType b);

private:
    struct QueuedCollisionCallback {
        IContactListener* listener;
        const EntityComponent* component; // the same object as `listener`
        LivingEntity entity;
        LivingEntity other;
    };

    // An entity that must turn back once all collisions of the tick have been handled.
    struct Reversal {
        void (CollisionSystem::*run)(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
        LivingEntity entity;
        LivingEntity reverser;
        Direction direction = Direction::None;
        bool isClockwise = false;
    };

    void IgnoreGroundsStoodOn();

    void QueueContacts();
    void QueueContact(CollisionPhase phase, const Contact& contact, std::vector<QueuedCollisionCallback>& queue);
    void QueueContact(CollisionPhase phase, const ColliderComponent& collider, ColliderComponent& other,
                      std::vector<QueuedCollisionCallback>& queue);
    void RunQueuedContacts(CollisionPhase phase, std::vector<QueuedCollisionCallback>& queue);
    void RunQueuedReversals();

    void HandleCollision(LevelEntity& entity, LevelEntity& other);
    void QueueReversal(LevelEntity& entity, LevelEntity& reverser);
    void QueueEaseBack(LevelEntity& entity, LevelEntity& reverser);
    void QueueStepBack(LevelEntity& entity, LevelEntity& reverser);

    void ReversePositionalMovement(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
    void ReverseRotation(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
    void ReverseRotationEase(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
    void EaseBack(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
    void Recoil(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
    void ReverseGroundAsPlanned(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
    void ReverseGroundIfNeeded(const Reversal& reversal, LevelEntity& entity, LevelEntity& reverser);
    void ReverseGroundEntityUnder(LevelEntity& entity, LevelEntity& reverser, Direction direction);

    std::vector<QueuedCollisionCallback> _queuedEnterCallbacks;
    std::vector<QueuedCollisionCallback> _queuedStayCallbacks;
    std::vector<QueuedCollisionCallback> _queuedExitCallbacks;
    std::vector<Reversal> _reversals;
    std::vector<ColliderId> _touching; // buffer for FindTouching(), reused to avoid allocations
};

} // namespace warren
