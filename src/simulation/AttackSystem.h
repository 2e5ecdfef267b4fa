#pragma once

#include "simulation/ISyncedUpdatableSystem.h"

#include <vector>

namespace warren {

class LevelEntity;

// Keeps the targets that each attacker can reach. At the end of a tick, it destroys those that
// a running attack touches.
class AttackSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    bool ShouldInvokeAttack(const LevelEntity& attacker, const LevelEntity& target) const;

    bool IsTargeting(const LevelEntity& attacker, const LevelEntity& target) const;
    // Null if the attacker has no targets yet.
    const std::vector<LevelEntity*>* Targets(const LevelEntity& attacker) const;
    // Does nothing if the target is already known.
    void AddTarget(LevelEntity& attacker, LevelEntity& target);
    void RemoveTarget(const LevelEntity& attacker, const LevelEntity& target);
    void RemoveAllTargets(const LevelEntity& attacker);

    // Call this when an entity leaves the level. Removes it both as an attacker and as a target.
    void RemoveTarget(const LevelEntity& entity);

private:
    struct Attacker {
        LevelEntity* entity;
        std::vector<LevelEntity*> targets; // in the order in which they came into reach
        bool wasAlive = true;              // whether the attacker was alive before this tick's attacks
    };

    void DestroyTargets(LevelEntity& attacker);

    // Sorted by when they found their first target. If two attackers reach the same target in one tick, the first
    // in this list destroys it.
    std::vector<Attacker> _attackers;

    std::vector<LevelEntity*> _targets; // buffer for DestroyTargets(), reused to avoid allocations
};

} // namespace warren
