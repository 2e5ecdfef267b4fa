#pragma once

#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/collision/IContactListener.h"

#include <vector>

namespace warren {

// Notices for an attacker what comes into its reach: it makes targets of what the attack would destroy, and starts the
// attack. Stands on a child object with a collider, or beside the attacker's own body.
class AttackSensor final : public EntityComponent, public IContactListener {
public:
    enum CheckAttackResult : unsigned { None = 0, Ignored = 1, TargetAdded = 2, AttackBegan = 4 };

    ColliderComponent* mainCollider = nullptr;

    void OnCreate() override;
    bool WantsContact(CollisionPhase phase, ColliderComponent& other) override;
    void OnContact(CollisionPhase phase, LevelEntity& other) override;

    unsigned AddTargetOrInvokeAttackIfNeeded(LevelEntity& other);

    // Acts on what is in reach at this moment, where contacts are told only after the next step. Returns the flags of
    // all of them.
    unsigned CheckTriggers();

private:
    std::vector<LevelEntity*> _entitiesInContact; // only used within a check
};

} // namespace warren
