#pragma once

#include "backend/records/Inventory.h"
#include "engine/Component.h"
#include "engine/Routine.h"

#include <functional>
#include <string>
#include <string_view>

namespace warren {

class Button;
class ItemGrid;
class PulloutActionSheet;

// The action sheet for an item that the player has chosen in the ItemGrid on the same object.
class ItemOptions final : public Component {
public:
    std::function<void(const InventoryItem&)> onSellPressed;
    std::function<void(const InventoryItem&)> onAttachRingPressed;

    // The default rabbit. It isn't in any inventory, but every player can equip it.
    static InventoryItem DefaultRabbit();

    // `name` is rich text.
    void DisplayCurrentUserItemOptions(const InventoryItem& item, const std::string& name);
    void DisplayOther(const InventoryItem& item, const std::string& name) const;

    // Equips a rabbit, or puts a ring on the player's current rabbit.
    void Wear(const InventoryItem& item) { StartRoutine(Equip(item)); }

    void OnCreate() override;

private:
    PulloutActionSheet& Sheet() const;
    void DisplaySheet(const InventoryItem& item) const;
    static void SetText(const Button& button, std::string_view term);

    void DisplayWhitelistKeyActionSheet(const std::string& name) const;
    void DisplaySellAndEquipActionSheet(const InventoryItem& item, const std::string& name);
    void OfferToUnequip(const ItemInfo& ring);
    void OfferSale(const ItemInfo& item);
    void OnEquipItemPressed(const InventoryItem& item);
    void DisplayCancelSaleActionSheet(const InventoryItem& item);

    Routine Equip(InventoryItem item);
    // Update the marks for equipped items on the cards.
    void MarkRabbit(InventoryItem rabbit, const Item& before) const;
    void MarkRing(const std::string& id, const std::string& idBefore) const;
    Routine UnequipRing(std::string ringId);
    Routine CancelSale(InventoryItem item);

    ItemGrid* _grid = nullptr;
};

} // namespace warren
