/*
 * Gives a crown's element to its wearer and takes it away again. The inventory calls
 * DidAddToInventory() and DidRemoveFromInventory(), which both branch on the element of the
 * crown's kind: bombs switch two explosion flags, while the other elements go through
 * CarryElement() and DropElement(). The wearer's former rules are kept in the crown itself, so the
 * crown that was added must be the one that is removed.
 */
#include "simulation/entities/items/CrownComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/ExplosionComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

ElementalType CrownComponent::GetElementalType() const {
    return entity->kind.elementalType;
}

void CrownComponent::DidAddToInventory(LevelEntity& owner) {
    switch (GetElementalType()) {
    case ElementalType::None: {
        const EffectComponent* const kept[] = {owner.charmableComponent};
        EffectComponentExtensions::ClearEffects(owner, kept);
        break;
    }
    case ElementalType::Bomb:
        SetBomb(owner, true);
        break;
    default:
        if (auto* effect = EffectComponentExtensions::GetEffectComponent(&owner, GetElementalType()))
            CarryElement(owner, *effect);
    }
}

void CrownComponent::DidRemoveFromInventory(LevelEntity& owner) {
    if (GetElementalType() == ElementalType::Bomb)
        SetBomb(owner, false);
    else if (auto* effect = EffectComponentExtensions::GetEffectComponent(&owner, GetElementalType()))
        DropElement(*effect);
}

void CrownComponent::SetBomb(const LevelEntity& owner, bool isBomb) {
    if (!owner.explosionComponent)
        return;
    // The two flags are set to fixed, opposite values. Unlike with the other elements, nothing is
    // saved or restored.
    owner.explosionComponent->explodesOnDestroy = isBomb;
    owner.explosionComponent->isHurtByExplosions = !isBomb;
}

void CrownComponent::CarryElement(LevelEntity& owner, EffectComponent& effect) {
    // Must come before the changes below, because DropElement() puts these rules back.
    _rulesWithoutCrown = effect.Rules();

    const ElementalType element = GetElementalType();
    // Fire and ice exclude each other: a frozen wearer thaws under a fire crown, and a burning one
    // is put out by an ice crown.
    if (element == ElementalType::Fire && owner.freezableComponent)
        owner.freezableComponent->Unaffect(*entity, true);
    if (element == ElementalType::Ice && owner.burnableComponent)
        owner.burnableComponent->Unaffect(*entity, true);

    effect.isImmune = true;
    effect.displayAffectedMessage = false;
    effect.displayImmuneMessage = element != ElementalType::Charm;
    effect.Unaffect(*entity, true);
    if (element != ElementalType::Charm)
        effect.isHurtByEffect = false;
    // For fire, the wearer keeps its own contact rule.
    if (element != ElementalType::Fire)
        effect.affectOnContact = true;
    effect.freezesAnimation = false;
    effect.skipUpdates = false;
    effect.QueueAffectByEntity(*entity);
}

void CrownComponent::DropElement(EffectComponent& effect) {
    // Ends the effect while the crown's rules still apply. Only then do the wearer's own rules
    // return.
    effect.Unaffect(*entity, true);
    effect.Rules() = _rulesWithoutCrown;

    // A rabbit that loses a charm crown stays charmed, because rabbits always are.
    if (GetElementalType() == ElementalType::Charm)
        effect.isAffected = effect.StartsAffectedByTemplate();
    effect.Wake();
}

std::string_view CrownComponent::EntityNameForElementalType(ElementalType elementalType) {
    switch (elementalType) {
    case ElementalType::Fire:
        return "crown_fire";
    case ElementalType::Ice:
        return "crown_ice";
    case ElementalType::Charm:
        return "crown_charm";
    case ElementalType::Poison:
        return "crown_poison";
    default:
        return {};
    }
}

} // namespace warren
