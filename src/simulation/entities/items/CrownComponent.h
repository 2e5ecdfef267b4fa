#pragma once

#include "level/TileObjectKind.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/items/ItemComponent.h"

#include <string_view>

namespace warren {

// A crown, which its carrier wears. A character can wear only one at a time.
//
// A crown of fire, ice, charm or poison gives its wearer that element. The wearer isn't harmed by the element, and
// becomes immune to it. The bomb crown turns the wearer into a bomb, which other explosions don't harm. The normal
// crown has no element, and ends all effects on its wearer except charm.
class CrownComponent final : public ItemComponent {
public:
    void TakeSlots(ComponentSlots& slots) override {
        ItemComponent::TakeSlots(slots);
        Take(slots.crownComponent, this);
    }

    ElementalType GetElementalType() const;

    void DidAddToInventory(LevelEntity& owner) override;
    void DidRemoveFromInventory(LevelEntity& owner) override;

    // The name of the crown for enemies with this element; empty if there is none.
    static std::string_view EntityNameForElementalType(ElementalType elementalType);

private:
    static void SetBomb(const LevelEntity& owner, bool isBomb);
    void CarryElement(LevelEntity& owner, EffectComponent& effect);
    void DropElement(EffectComponent& effect);

    EffectRules _rulesWithoutCrown; // the wearer's rules for the element before it wore the crown
};

} // namespace warren
