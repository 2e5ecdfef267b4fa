#pragma once

#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/collision/IContactListener.h"

#include <vector>

namespace warren {

// Detects entities in reach of an attacker. Adds those that the attack would destroy to its targets, and starts the
// attack. Must be on a child object with a collider, or on the attacker's own object.
class AttackSensor final : public EntityComponent, public IContactListener {
public:
    enum CheckAttackResult : unsigned { None = 0, Ignored = 1, TargetAdded = 2, AttackBegan = 4 };

    ColliderComponent* mainCollider = nullptr;

    void OnCreate() override;
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    void OnContact(CollisionPhase phase, LevelEntity& other) override;

    unsigned AddTargetOrInvokeAttackIfNeeded(LevelEntity& other);

    // Checks all entities that are in reach now, instead of waiting for the next collision step: adds targets, and
    // starts the attack if necessary. Returns the combined CheckAttackResult flags.
    unsigned CheckTriggers();

private:
    std::vector<LevelEntity*> _entitiesInContact; // buffer for CheckTriggers(), reused to avoid allocations
};

} // namespace warren
