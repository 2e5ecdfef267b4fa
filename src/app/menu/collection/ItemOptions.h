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

// What the player can do with an item that he has chosen in the grid beside it: the action sheet asks him.
class ItemOptions final : public Component {
public:
    std::function<void(const InventoryItem&)> onSellPressed;
    std::function<void(const InventoryItem&)> onAttachRingPressed;

    // As whom everybody begins: nobody owns him, yet each player can be him again.
    static InventoryItem UsualRabbit();

    // The name is a rich text.
    void DisplayCurrentUserItemOptions(const InventoryItem& item, const std::string& name);
    void DisplayOther(const InventoryItem& item, const std::string& name) const;

    // A ring comes on the rabbit that he hops with.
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
    // What is worn now, on the cards.
    void MarkRabbit(InventoryItem rabbit, const Item& before) const;
    void MarkRing(const std::string& id, const std::string& idBefore) const;
    Routine UnequipRing(std::string ringId);
    Routine CancelSale(InventoryItem item);

    ItemGrid* _grid = nullptr;
};

} // namespace warren
