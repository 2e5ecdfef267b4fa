#pragma once

#include "engine/Component.h"
#include "engine/OrderedMap.h"

namespace warren {

class GameplayManager;
class Label;

// What the player's rabbit carries: each kind of item once, with its number.
class InventoryHUDCanvas final : public Component {
public:
    void Watch(const GameplayManager& manager) { _manager = &manager; }

    void LateUpdate() override;

private:
    OrderedMap<int> CarriedItems() const;
    void Show(const OrderedMap<int>& countByEntityName);

    const GameplayManager* _manager = nullptr;
    OrderedMap<int> _shown;
};

} // namespace warren
