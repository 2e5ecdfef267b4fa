/*
 * Turns the overlaps found in each tick into callbacks for the entities involved, and then into
 * reversals. SyncedUpdate() steps the overlap world and queues all contacts before it runs any
 * callback, so callbacks can't disturb the reading of the contacts. Enter callbacks run before
 * stay and exit callbacks. The reversals that they queue run last, when all collisions of the tick
 * have been handled.
 */
#include "simulation/CollisionSystem.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <algorithm>

namespace warren {

namespace {

// Both entities must agree, and both need a collision component. Otherwise neither of them is told
// that the contact lasts.
bool ShouldBothHandleStay(const LevelEntity& entity, const LevelEntity& other) {
    return entity.collisionComponent && other.collisionComponent &&
           entity.collisionComponent->ShouldHandleCollisionStay(other) &&
           other.collisionComponent->ShouldHandleCollisionStay(entity);
}

} // namespace

void CollisionSystem::SyncedUpdate() {
    environment.RankNewColliders();
    environment.overlapWorld.Step();

    QueueContacts();
    RunQueuedContacts(CollisionPhase::Enter, _queuedEnterCallbacks);
    RunQueuedContacts(CollisionPhase::Stay, _queuedStayCallbacks);
    RunQueuedContacts(CollisionPhase::Exit, _queuedExitCallbacks);
    RunQueuedReversals();
}

// Drops reversals that are still queued, so that none of them runs after the reset.
void CollisionSystem::ResetSystem() {
    _reversals.clear();
    IgnoreGroundsStoodOn();
}

// Makes all entities ignore the ground on which they stand. GroundComponent does this during a round, but not while a
// level is being built.
void CollisionSystem::IgnoreGroundsStoodOn() {
    for (const LevelEntity* entity : environment.AllEntities()) {
        if (const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false))
            IgnoreCollision(ground->mainCollider, entity->mainCollider);
    }
}

// Does nothing if either collider is missing, so callers can pass an entity's main collider
// without checking it.
void CollisionSystem::IgnoreCollision(const ColliderComponent* a, const ColliderComponent* b) {
    if (a && b)
        environment.overlapWorld.Ignore(a->Id(), b->Id());
}

void CollisionSystem::ListenForCollision(const ColliderComponent* a, const ColliderComponent* b) {
    if (a && b)
        environment.overlapWorld.StopIgnoring(a->Id(), b->Id());
}

void CollisionSystem::FindTouching(const ColliderComponent& collider, std::vector<LevelEntity*>& found) {
    found.clear();
    environment.overlapWorld.FindTouching(collider.Id(), _touching, ColliderLayer::BodyMask);
    for (const ColliderId id : _touching) {
        LevelEntity* entity = environment.GetEntity(id);
        // An entity can have several touching colliders but is listed only once, in the place
        // where it was first found.
        if (std::ranges::find(found, entity) == found.end())
            found.push_back(entity);
    }
}

void CollisionSystem::QueueContacts() {
    const OverlapWorld& world = environment.overlapWorld;
    for (const Contact& contact : world.Contacts()) {
        if (contact.isNew)
            QueueContact(CollisionPhase::Enter, contact, _queuedEnterCallbacks);
        else
            QueueContact(CollisionPhase::Stay, contact, _queuedStayCallbacks);
    }
    for (const Contact& contact : world.EndedContacts())
        QueueContact(CollisionPhase::Exit, contact, _queuedExitCallbacks);
}

void CollisionSystem::QueueContact(CollisionPhase phase, const Contact& contact,
                                   std::vector<QueuedCollisionCallback>& queue) {
    const Collider* first = environment.overlapWorld.Find(contact.first);
    const Collider* second = environment.overlapWorld.Find(contact.second);
    // A contact can outlast its colliders, for example when it ends because one was removed. Then
    // nobody is told.
    if (!first || !second)
        return;
    auto& a = *static_cast<ColliderComponent*>(first->owner);
    auto& b = *static_cast<ColliderComponent*>(second->owner);
    // Queues both views of the contact, so that each side can react to the other.
    QueueContact(phase, a, b, queue);
    QueueContact(phase, b, a, queue);
}

void CollisionSystem::QueueContact(CollisionPhase phase, const ColliderComponent& collider, ColliderComponent& other,
                                   std::vector<QueuedCollisionCallback>& queue) {
    // Nobody is told about touching a sensor, but a sensor's own listeners hear about solid
    // colliders. Two sensors that overlap therefore cause no callbacks.
    if (other.IsSensor())
        return;
    for (const auto& [listener, component] : collider.contactListeners) {
        if (listener->WantsContact(phase, other))
            queue.push_back({listener, component, component->entity, other.entity});
    }
}

void CollisionSystem::RunQueuedContacts(CollisionPhase phase, std::vector<QueuedCollisionCallback>& queue) {
    for (const QueuedCollisionCallback& contact : queue) {
        LevelEntity* entity = contact.entity.Get();
        LevelEntity* other = contact.other.Get();
        // An earlier callback may have destroyed an entity or disabled a component. The component
        // is asked only after its entity is known to exist.
        if (!entity || !other || !contact.component->IsEnabled())
            continue;
        // Only stay callbacks need the consent of both entities. Enter and exit callbacks run
        // without it.
        if (phase != CollisionPhase::Stay || ShouldBothHandleStay(*entity, *other))
            contact.listener->OnContact(phase, *other);
    }
    queue.clear();
}

// The list doesn't change during the loop: a reversal may destroy entities, but it never queues another reversal.
void CollisionSystem::RunQueuedReversals() {
    // Runs the reversals in the order in which they were queued, and skips those whose entity or
    // reverser no longer exists.
    for (const Reversal& reversal : _reversals) {
        LevelEntity* entity = reversal.entity.Get();
        LevelEntity* reverser = reversal.reverser.Get();
        if (entity && reverser)
            (this->*reversal.run)(reversal, *entity, *reverser);
    }
    _reversals.clear();
}

} // namespace warren
