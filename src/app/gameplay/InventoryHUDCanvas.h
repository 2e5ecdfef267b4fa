#pragma once

#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"

#include <string>

namespace warren {

class GameplayManager;
class ItemInventoryComponent;
class LevelPlay;

// Shows the items that the player's rabbit carries: one picture for each kind, with its count. An item that is used
// flies to the place where it is needed.
class InventoryHUDCanvas final : public Component {
public:
    void Watch(LevelPlay& play);

    void LateUpdate() override;

private:
    class Flight;

    void Follow(ItemInventoryComponent* inventory);
    OrderedMap<int> CarriedItems() const;
    void Show(const OrderedMap<int>& countByEntityName);
    void Fly(const std::string& entityName, Vector2 place);

    LevelPlay* _play = nullptr;
    Ref<GameplayManager> _manager; // owned by the LevelPlay, which may be destroyed earlier
    ItemInventoryComponent* _inventory = nullptr;
    Subscription _itemUsed;
    OrderedMap<int> _shown;
};

} // namespace warren
