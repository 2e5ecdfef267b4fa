#pragma once

#include "level/TileObjectKind.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/items/ItemComponent.h"

#include <string_view>

namespace warren {

// An item that its carrier wears, one at a time.
//
// A crown of fire, ice, charm or poison makes its wearer carry that element without being hurt by it, and immune to
// more of it. The crown of bombs makes the wearer a bomb that other explosions don't hurt. The normal crown has no
// element and frees its wearer of all effects but charm.
class CrownComponent final : public ItemComponent {
public:
    void TakeSlots(ComponentSlots& slots) override {
        ItemComponent::TakeSlots(slots);
        Take(slots.crownComponent, this);
    }

    ElementalType GetElementalType() const;

    void DidAddToInventory(LevelEntity& owner) override;
    void DidRemoveFromInventory(LevelEntity& owner) override;

    // The crown that an enemy of the element wears; empty when there is none.
    static std::string_view EntityNameForElementalType(ElementalType elementalType);

private:
    static void SetBomb(const LevelEntity& owner, bool isBomb);
    void CarryElement(LevelEntity& owner, EffectComponent& effect);
    void DropElement(EffectComponent& effect);

    EffectRules _rulesWithoutCrown; // of the wearer, for the element of the crown
};

} // namespace warren
