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

// Finds the contacts of the tick, tells them to the components that listen, and settles what happens when two solid
// entities meet: one explodes, crushes or pushes the other, or turns back.
//
// Whoever turns back does so at the end of the pass, so that every meeting is judged by how things moved before it.
class CollisionSystem final : public ISyncedUpdatableSystem {
public:
    // Ground that carries an entity doesn't turn back from what can walk away.
    bool disableGroundedObjectReversal = false;

    Event<ItemComponent&, CharacterComponent&> onWillPickUpItem;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    // Until one of the two leaves the level, or they listen again. Nothing for a missing collider.
    void IgnoreCollision(const ColliderComponent* a, const ColliderComponent* b);
    void ListenForCollision(const ColliderComponent* a, const ColliderComponent* b);

    // Replaces what is in `found` with the entities whose bodies touch the collider.
    void FindTouching(const ColliderComponent& collider, std::vector<LevelEntity*>& found);

    // -- How a meeting is settled (CollisionResolution.cpp)

    // For one of the two; the other has its own turn.
    void CollisionEnter(LevelEntity& entity, LevelEntity& other) { HandleCollision(entity, other); }
    void CollisionStay(LevelEntity& entity, LevelEntity& other) { HandleCollision(entity, other); }
    // The character picks the item up.
    void CollisionEnter(ItemComponent& item, CharacterComponent& character);

    // Each answers whether it has settled the meeting.
    bool ExplodeEntityIfNeeded(const LevelEntity& entity, const LevelEntity& other);
    bool DestroyEntityIfPinned(LevelEntity& entity, LevelEntity& other);
    bool PushEntityIfNeeded(LevelEntity& entity, LevelEntity& other);

    void QueuePositionalMovementReversal(LevelEntity& entity, LevelEntity& reverser, Direction reversalDirection);
    void QueueRecoil(LevelEntity& entity, LevelEntity& recoiler);

    // Tells both, and shows it.
    void WillReverseFromCollision(LevelEntity& reverser, LevelEntity& entity);
    // What is seen and heard when two materials meet, at the side of the reverser that is nearest to the position.
    void OnMaterialCollision(const LevelEntity& reverser, Vector2 position, MaterialType a, MaterialType b);

private:
    struct QueuedCollisionCallback {
        IContactListener* listener;
        const EntityComponent* component; // the same
        LivingEntity entity;
        LivingEntity other;
    };

    // What is to turn an entity back, if it still moves that way when its turn comes.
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
    std::vector<ColliderId> _touching; // only used within a search
};

} // namespace warren
