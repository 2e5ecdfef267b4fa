/*
 * Lets running attacks destroy the targets within their reach, once per tick. AddTarget() and the
 * Remove methods keep the list of attackers up to date, and SyncedUpdate() passes each attacker
 * whose attack is destroying to DestroyTargets(). A destruction may change the same list while it
 * is being walked, so entries are cleared first and erased only after the loop.
 */
#include "simulation/AttackSystem.h"

#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"

#include <algorithm>

namespace warren {

// If two attackers hit each other in the same tick, both die. An attacker that was already dead before this tick does
// no more harm.
void AttackSystem::SyncedUpdate() {
    // Records who is alive before any attack lands. If A destroys B first, B's wasAlive is still
    // true, so B's own attack on A counts too.
    for (Attacker& attacker : _attackers)
        attacker.wasAlive = !DestroyComponentExtensions::IsDestroyed(attacker.entity);
    // Uses an index, because iterators would become invalid if a destruction added an attacker.
    for (size_t i = 0; i < _attackers.size(); ++i) {
        LevelEntity* attacker = _attackers[i].entity;
        if (attacker && _attackers[i].wasAlive && attacker->attackComponent->IsDestroying())
            DestroyTargets(*attacker);
    }
    std::erase_if(_attackers, [](const Attacker& attacker) { return !attacker.entity; });
}

void AttackSystem::ResetSystem() {
    _attackers.clear();
}

// An entity without an attack component never attacks. A running attack or a cooldown holds back
// the next one.
bool AttackSystem::ShouldInvokeAttack(const LevelEntity& attacker, const LevelEntity& target) const {
    return attacker.attackComponent && !attacker.attackComponent->isAttacking &&
           !CooldownComponentExtensions::IsCoolingDown(&attacker) &&
           attacker.attackComponent->ShouldAttackEntity(target);
}

bool AttackSystem::IsTargeting(const LevelEntity& attacker, const LevelEntity& target) const {
    const auto* targets = Targets(attacker);
    return targets && std::ranges::find(*targets, &target) != targets->end();
}

// The result points into _attackers, so don't keep it across changes to the list. It can point to
// an empty list, because RemoveTarget() keeps the entry of an attacker that lost its last target.
const std::vector<LevelEntity*>* AttackSystem::Targets(const LevelEntity& attacker) const {
    const auto place = std::ranges::find(_attackers, &attacker, &Attacker::entity);
    return place == _attackers.end() ? nullptr : &place->targets;
}

void AttackSystem::AddTarget(LevelEntity& attacker, LevelEntity& target) {
    auto place = std::ranges::find(_attackers, &attacker, &Attacker::entity);
    // New attackers go to the end, which keeps the list in the order of first targets.
    if (place == _attackers.end())
        place = _attackers.insert(place, {&attacker, {}});
    if (std::ranges::find(place->targets, &target) == place->targets.end())
        place->targets.push_back(&target);
}

void AttackSystem::RemoveTarget(const LevelEntity& attacker, const LevelEntity& target) {
    const auto place = std::ranges::find(_attackers, &attacker, &Attacker::entity);
    if (place != _attackers.end())
        std::erase(place->targets, &target);
}

// Clears the entry instead of erasing it, because SyncedUpdate() may be iterating over the list. SyncedUpdate() erases
// empty entries afterwards.
void AttackSystem::RemoveAllTargets(const LevelEntity& attacker) {
    const auto place = std::ranges::find(_attackers, &attacker, &Attacker::entity);
    if (place != _attackers.end())
        *place = {};
}

void AttackSystem::RemoveTarget(const LevelEntity& entity) {
    RemoveAllTargets(entity);
    for (Attacker& attacker : _attackers)
        std::erase(attacker.targets, &entity);
}

// Uses a copy of the list, because each destruction may remove further targets.
void AttackSystem::DestroyTargets(LevelEntity& attacker) {
    const auto& current = std::ranges::find(_attackers, &attacker, &Attacker::entity)->targets;
    _targets.assign(current.begin(), current.end());
    for (LevelEntity* target : _targets) {
        // The copy can still hold a target that an earlier destruction in this loop has removed.
        if (!target->environment || !attacker.attackComponent->IsQueuedToDestroyEntity(*target))
            continue;
        target->destroyComponent->DestroyByEntity(attacker);
        RemoveTarget(attacker, *target);
    }
}

} // namespace warren
