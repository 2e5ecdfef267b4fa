/*
 * Finds an entity's effects by element, spreads new ones to it from what it touches, and ends
 * those it has. For spreading, each effect component picks a source among the current contacts,
 * and that source is only queued, so nothing changes until the component's next update. Clearing
 * calls Unaffect directly and therefore works at once.
 */
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"

#include <algorithm>

namespace warren::EffectComponentExtensions {

namespace {

void QueueAffect(EffectComponent* effect, LevelEntity* source) {
    // This test also covers a null effect, because FindSource finds no source for one.
    if (source)
        effect->QueueAffectByEntity(*source);
}

// Contacts end all the time, mostly of what no effect can come to.
bool CanBeAffected(const LevelEntity& entity) {
    // One effect that is neither immune nor active is enough. Without one, the contacts aren't
    // even fetched.
    return std::ranges::any_of(EffectComponents(entity), [](const EffectComponent* effect) {
        return effect && !effect->isImmune && !effect->isAffected;
    });
}

// The last of those that the entity touches; null when there is none.
LevelEntity* FindSource(const EffectComponent* effect, const std::vector<LevelEntity*>& touching,
                        const LevelEntity* ignoredEntity) {
    if (!effect)
        return nullptr;
    // Searches from the back. If the contacts are A, B, C and only A and B qualify, the result is
    // B. ShouldAffectByEntity is virtual, so the conditions can differ between elements.
    const auto source = std::find_if(touching.rbegin(), touching.rend(), [&](const LevelEntity* other) {
        return other != ignoredEntity && effect->ShouldAffectByEntity(*other);
    });
    return source == touching.rend() ? nullptr : *source;
}

} // namespace

EffectComponent* GetEffectComponent(const LevelEntity* entity, ElementalType elementalType) {
    if (!entity)
        return nullptr;
    switch (elementalType) {
    case ElementalType::Fire:
        return entity->burnableComponent;
    case ElementalType::Ice:
        return entity->freezableComponent;
    case ElementalType::Charm:
        return entity->charmableComponent;
    case ElementalType::Poison:
        return entity->poisonableComponent;
    default:
        return nullptr;
    }
}

std::array<EffectComponent*, 4> EffectComponents(const LevelEntity& entity) {
    return {entity.burnableComponent, entity.freezableComponent, entity.charmableComponent, entity.poisonableComponent};
}

void QueueAffectByTouchingEntitiesIfNeeded(const LevelEntity& entity, const LevelEntity* ignoredEntity) {
    if (!entity.collisionComponent || !CanBeAffected(entity))
        return;
    const std::vector<LevelEntity*> touching = entity.collisionComponent->EntitiesInContact();
    LevelEntity* fire = FindSource(entity.burnableComponent, touching, ignoredEntity);
    LevelEntity* ice = FindSource(entity.freezableComponent, touching, ignoredEntity);
    // Both sources must be known before either is queued. If fire and ice are both found, neither
    // takes hold, while charm and poison below are queued independently.
    if (!(fire && ice)) {
        QueueAffect(entity.burnableComponent, fire);
        QueueAffect(entity.freezableComponent, ice);
    }
    QueueAffect(entity.charmableComponent, FindSource(entity.charmableComponent, touching, ignoredEntity));
    QueueAffect(entity.poisonableComponent, FindSource(entity.poisonableComponent, touching, ignoredEntity));
}

void ClearEffects(LevelEntity& entity, std::span<const EffectComponent* const> exceptComponents) {
    for (EffectComponent* effect : EffectComponents(entity)) {
        // Exceptions are matched by address, so they must be this entity's own components. With
        // the default empty span, every active effect ends.
        if (effect && effect->isAffected && std::ranges::find(exceptComponents, effect) == exceptComponents.end())
            effect->Unaffect(entity, true);
    }
}

} // namespace warren::EffectComponentExtensions
