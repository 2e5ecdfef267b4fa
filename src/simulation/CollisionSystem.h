#pragma once

#include "core/Direction.h"
#include "entities/LivingEntity.h"
#include "entities/collision/IContactListener.h"
#include "level/MaterialType.h"
#include "simulation/SimulationSystem.h"

#include <vector>

namespace warren {

class CharacterComponent;
class ColliderComponent;
class EntityComponent;
class ItemComponent;

// Finds the contacts of the tick, tells them to the components that listen, and settles what happens when two solid
// entities meet: one explodes, crushes or pushes the other, or turns back.
//
// Whoever turns back does so at the end of the pass, so that every meeting is judged by how things moved before it.
class CollisionSystem final : public SimulationSystem {
public:
    Event<ItemComponent&, CharacterComponent&> onWillPickUpItem;

    using SimulationSystem::SimulationSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    // Until one of the two leaves the level, or they listen again. Nothing for a missing collider.
    void IgnoreCollision(const ColliderComponent* a, const ColliderComponent* b);
    void ListenForCollision(const ColliderComponent* a, const ColliderComponent* b);

    void CollisionEnter(LevelEntity& entity, LevelEntity& other) { HandleCollision(entity, other); }
    void CollisionStay(LevelEntity& entity, LevelEntity& other) { HandleCollision(entity, other); }
    void CollisionEnter(ItemComponent& item, CharacterComponent& character);

    // Each answers whether it has settled the meeting.
    bool ExplodeEntityIfNeeded(LevelEntity& entity, LevelEntity& other);
    bool DestroyEntityIfPinned(LevelEntity& entity, LevelEntity& other);
    bool PushEntityIfNeeded(LevelEntity& entity, LevelEntity& other);

    void QueuePositionalMovementReversal(LevelEntity& entity, LevelEntity& reverser, Direction reversalDirection);
    void QueueRecoil(LevelEntity& entity, LevelEntity& recoiler);

    // Tells both, and shows it.
    void WillReverseFromCollision(LevelEntity& reverser, LevelEntity& entity);
    // What is seen and heard when the two materials meet near the position.
    void OnMaterialCollision(const LevelEntity& reverser, Vector2 position, MaterialType a, MaterialType b);

private:
    void HandleCollision(LevelEntity& entity, LevelEntity& other);
};

} // namespace warren
