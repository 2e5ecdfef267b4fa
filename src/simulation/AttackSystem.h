#pragma once

#include "simulation/ISyncedUpdatableSystem.h"

#include <vector>

namespace warren {

class LevelEntity;

// Knows who is in reach of whom, and destroys at the end of a tick what a running attack really touches.
class AttackSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    bool ShouldInvokeAttack(const LevelEntity& attacker, const LevelEntity& target) const;

    bool IsTargeting(const LevelEntity& attacker, const LevelEntity& target) const;
    // Null for who has never had a target.
    const std::vector<LevelEntity*>* Targets(const LevelEntity& attacker) const;
    // Again for a target that is already known changes nothing.
    void AddTarget(LevelEntity& attacker, LevelEntity& target);
    void RemoveTarget(const LevelEntity& attacker, const LevelEntity& target);
    void RemoveAllTargets(const LevelEntity& attacker);

    // For an entity that leaves the level: it is nobody's target and attacks no longer.
    void RemoveTarget(const LevelEntity& entity);

private:
    struct Attacker {
        LevelEntity* entity;
        std::vector<LevelEntity*> targets; // as they came into reach
        bool wasAlive = true;              // when the attacks of this tick began
    };

    void DestroyTargets(LevelEntity& attacker);

    // Of two attackers that reach the same target in one tick, the one that found a target earlier destroys it.
    std::vector<Attacker> _attackers;

    std::vector<LevelEntity*> _targets; // only used within an update
};

} // namespace warren
