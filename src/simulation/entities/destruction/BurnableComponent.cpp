/*
 * Gives the shared effect its fire variant, with its own sounds, traits and killer, and settles
 * what happens when fire meets ice. The timing and the spreading stay in EffectComponent. Ground
 * differs only in refusing projectiles as a source.
 */
#include "simulation/entities/destruction/BurnableComponent.h"

#include "engine/Record.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/OneOffComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

namespace warren {

BurnableComponent::BurnableComponent() {
    // These fields belong to EffectComponent, so C++ doesn't allow them in an initializer list of
    // this class.
    affectSound = "fire_start";
    effectLoopSound = "fire_loop";
    unaffectSound = "fire_end";
    destroySound = "fire_destroy";
}

const Record<BurnableComponent>& BurnableComponent::Settings() {
    static const Record<BurnableComponent> Fields = {
        EffectComponent::Settings(),
        {"displayFireFlashOnDestroy", &BurnableComponent::displayFireFlashOnDestroy},
    };
    return Fields;
}

const EffectComponent::Traits& BurnableComponent::GetTraits() const {
    static constexpr Traits Fire = {
        .elementalType = ElementalType::Fire, .messageTerm = "Effects/BURNED", .killerName = "fire"};
    return Fire;
}

void BurnableComponent::AffectByEntity(LevelEntity& other) {
    // An entity that isn't frozen catches fire. A frozen one with an ice crown loses the crown,
    // and a frozen one without it thaws. In the last case, `true` asks for a search of the
    // touching entities for new effects.
    if (!entity->freezableComponent || !entity->freezableComponent->isAffected)
        EffectComponent::AffectByEntity(other);
    else if (ItemInventoryComponentExtensions::HasCrown(entity, ElementalType::Ice))
        entity->itemInventoryComponent->RemoveCrown();
    else
        entity->freezableComponent->Unaffect(other, true);
}

void BurnableComponent::WillDestroyByKiller(LevelEntity& fire) const {
    // OnEffectFullyElapsed() calls this after it has added the killer and before the entity is
    // destroyed, so the flash can be hidden in time.
    if (auto* flash = fire.Owner().GetComponent<OneOffParticleComponent>(); flash && !displayFireFlashOnDestroy)
        flash->Hide();
}

bool GroundBurnableComponent::ShouldAffectByEntity(const LevelEntity& other) const {
    return other.GetObstacleType() != ObstacleType::Projectile && BurnableComponent::ShouldAffectByEntity(other);
}

namespace BurnableComponentExtensions {

bool IsBurning(const LevelEntity* entity) {
    return entity && entity->burnableComponent && entity->burnableComponent->isAffected;
}

} // namespace BurnableComponentExtensions

} // namespace warren
