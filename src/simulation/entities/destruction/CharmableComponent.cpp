/*
 * Implements charm as an effect that changes sides. AffectByEntity() first applies the shared
 * effect and then the consequences: a burst of particles, an end to following and, for enemies, an
 * end to the attack. IsEnemy() compares the sides of two entities.
 */
#include "simulation/entities/destruction/CharmableComponent.h"

#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/FollowComponent.h"

namespace warren {

CharmableComponent::CharmableComponent() {
    affectSound = "charm_start";
}

const EffectComponent::Traits& CharmableComponent::GetTraits() const {
    // There is no killerName, so OnEffectFullyElapsed() would leave a charmed entity alive.
    static constexpr Traits Charm = {
        .elementalType = ElementalType::Charm, .messageTerm = "Effects/CHARMED", .startFeature = StartFeature::Charmed};
    return Charm;
}

// A frozen entity can't be charmed.
bool CharmableComponent::ShouldAffectByEntity(const LevelEntity& other) const {
    return !FreezableComponentExtensions::IsAnimationFrozen(entity) && EffectComponent::ShouldAffectByEntity(other);
}

void CharmableComponent::AffectByEntity(LevelEntity& other) {
    EffectComponent::AffectByEntity(other);
    // An entity that is its own source was charmed from the start, so there is no burst and
    // following goes on.
    if (&other == entity)
        return;
    Cues::SpawnParticles(*entity, "BurstCharmParticles");
    if (entity->followComponent)
        entity->followComponent->StopFollowing();
}

bool CharmableComponent::IsEnemy(const LevelEntity* other) const {
    // Two charmed or two uncharmed entities are on the same side; one of each are enemies. Charm
    // that is due when the level has spawned already counts, so sides are right before it begins.
    return other && other->charmableComponent && other->charmableComponent->CountsAsCharmed() != CountsAsCharmed();
}

void EnemyCharmableComponent::AffectByEntity(LevelEntity& other) {
    CharmableComponent::AffectByEntity(other);
    // Applies to the entity that brings the charm, unless the one it touches is frozen.
    if (other.pushComponent && !FreezableComponentExtensions::IsAnimationFrozen(entity))
        other.pushComponent->PreventPushUntilNextFrame();
    if (isAffected && entity->attackComponent && entity->attackComponent->isAttacking)
        entity->attackComponent->EndAttack();
}

} // namespace warren
