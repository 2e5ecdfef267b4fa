#pragma once

#include "backend/records/Inventory.h"
#include "ui/ScrollList.h"

namespace warren {

class Button;
class GraphicButton;
class Label;
class NonConsumableItemCardToggle;
class Shop;
class ToggleGroup;

// An item that a player sells. Made from the template "listing_row".
class UserItemProductCell final : public CellView {
public:
    // Without a shop, the row only shows how the listing will look to other players.
    void Configure(const InventoryItem& item, Shop* shop, ToggleGroup* previews);

    GraphicButton& SellerButton() const { return *_seller; }

    void OnCreate() override;

private:
    NonConsumableItemCardToggle* _card = nullptr;
    Label* _name = nullptr;
    Label* _rarity = nullptr;
    GraphicButton* _seller = nullptr;
    Button* _buy = nullptr;
    uint32_t _request = 0; // number of the latest request; responses to earlier ones are ignored
};

} // namespace warren
