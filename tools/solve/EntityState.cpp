/*
 * Reduces entities to numbers, so that a solver can tell whether two moments of a round are the
 * same. EntityState covers an entity as it stands, while StateOnTheWay describes a moving one more
 * coarsely. Countdowns returns the elapsed ticks that EntityState leaves out, so a caller can
 * compare them apart from the rest. Both hashes chain their values through Mix.
 */
#include "EntityState.h"

#include "core/VectorExtensions.h"
#include "engine/Reproducible.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/EasingComponent.h"

namespace warren {

namespace {

// The order of the values counts, because each one is mixed into the sum so far: 1 and then 2
// gives another result than 2 and then 1. Adding 0 changes the sum too.
class StateSum {
public:
    void Add(int64_t value) { _sum = Mix(_sum ^ static_cast<uint64_t>(value)); }
    uint64_t Value() const { return _sum; }

private:
    uint64_t _sum = 0;
};

// Whether the effect ends by itself. Charm doesn't.
bool Ends(const EffectComponent& effect) {
    return effect.isHurtByEffect && effect.GetElementalType() != ElementalType::Charm;
}

void AddEffects(const LevelEntity& entity, StateSum& sum) {
    for (const EffectComponent* effect : EffectComponentExtensions::EffectComponents(entity)) {
        // A missing effect adds 0 like an inactive one, which keeps the later values at their
        // places in the sequence.
        sum.Add(effect && effect->isAffected);
    }
}

} // namespace

bool IsGold(const LevelEntity& entity) {
    return entity.entityName == "gold";
}

// The finisher of SplitMix64.
uint64_t Mix(uint64_t value) {
    value += 0x9e3779b97f4a7c15;
    // The shift binds tighter than the XOR, so this is value ^ (value >> 30). The products wrap
    // around, as unsigned arithmetic allows.
    value = (value ^ value >> 30) * 0xbf58476d1ce4e5b9;
    value = (value ^ value >> 27) * 0x94d049bb133111eb;
    return value ^ value >> 31;
}

// Leaves out the exact position and all inner state, so every moment within one cell and direction
// gives the same hash. The caller chooses how large a cell is.
uint64_t StateOnTheWay(const LevelEntity& entity, Coordinate cell, Vector2 way) {
    StateSum sum;
    sum.Add(StringHash(entity.Id()));
    sum.Add(cell.x);
    sum.Add(cell.y);
    sum.Add(static_cast<int64_t>(DirectionExtensions::ToDirection(way)));
    return sum.Value();
}

uint64_t EntityState(const LevelEntity& entity) {
    if (entity.projectileComponent)
        return 0;
    // Rounding to three decimals hides tiny differences in floats: 2.00004 and 2 count as the same
    // place.
    const Vector2 center = VectorExtensions::Round(entity.WorldCenter(), 3);
    const EasingComponent& easing = *entity.easingComponent;
    StateSum sum;
    sum.Add(StringHash(entity.Id()));
    sum.Add(FloatHash(center.x));
    sum.Add(FloatHash(center.y));
    if (entity.projectileShooterComponent)
        return sum.Value();
    // Ignores an easing that has ended. The entity's hash still contains it, and XOR removes it.
    sum.Add(entity.StateHash() ^ (easing.IsIdle() ? easing.StateHash() : 0));
    AddEffects(entity, sum);
    // Only the fact is added here; the ticks since then are in Countdowns().
    if (const TriggerComponent* trigger = entity.triggerComponent; trigger && trigger->isTriggered)
        sum.Add(1);
    if (const ToggleEngineComponent* engine = entity.toggleEngineComponent; engine && engine->EngineEnabled())
        sum.Add(engine->timeScaledTicksUntilToggle);
    if (entity.itemInventoryComponent) {
        for (const ItemComponent* item : entity.itemInventoryComponent->Items()) {
            // Items count by name and not by id, so two of a kind are interchangeable. Their order
            // in the inventory still matters.
            if (!IsGold(*item->entity))
                sum.Add(StringHash(item->entity->entityName));
        }
    }
    if (entity.groundedComponent)
        sum.Add(entity.groundedComponent->isStuck + 2 * entity.groundedComponent->IsAttemptingToUnstick());
    if (CooldownComponentExtensions::IsCoolingDown(&entity))
        sum.Add(1);
    return sum.Value();
}

// Skips the same entities that EntityState() cuts short. The effects come first and the trigger
// last, so lists of the same entity can be compared directly.
std::vector<int> Countdowns(const LevelEntity& entity) {
    std::vector<int> ticks;
    if (entity.projectileComponent || entity.projectileShooterComponent)
        return ticks;
    for (const EffectComponent* effect : EffectComponentExtensions::EffectComponents(entity)) {
        // An effect without an end would count up forever and make each tick look new.
        if (effect && effect->isAffected && Ends(*effect))
            ticks.push_back(effect->timeScaledTicksSinceAffected);
    }
    if (const TriggerComponent* trigger = entity.triggerComponent; trigger && trigger->isTriggered)
        ticks.push_back(trigger->timeScaledTicksSinceTrigger);
    return ticks;
}

} // namespace warren
