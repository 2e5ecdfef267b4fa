#pragma once

#include "backend/records/Inventory.h"
#include "ui/ScrollList.h"

#include <array>
#include <functional>
#include <span>
#include <string>
#include <vector>

namespace warren {

class NonConsumableItemCardToggle;
class Toggle;
class ToggleGroup;

// A row of up to four items of which the player may choose one. Made from the template "cards_row".
class ItemCollectionCell final : public CellView {
public:
    static constexpr size_t ColumnCount = 4;

    using ItemCallback = std::function<void(const InventoryItem&)>;
    using ToggleCallback = std::function<void(Toggle&, const InventoryItem&)>;

    // Each of the callbacks may be empty.
    void Configure(std::span<const InventoryItem> items, ToggleGroup* group, ItemCallback onItemSelected,
                   ItemCallback onItemDeselected = {}, const ToggleCallback& onToggleCreated = {});

    void ForEachCard(const std::function<void(NonConsumableItemCardToggle&, const InventoryItem&)>& visit) const;

    void OnCreate() override;

private:
    void OnToggleChanged(size_t column, bool isOn) const;

    std::array<NonConsumableItemCardToggle*, ColumnCount> _cards = {};
    std::vector<InventoryItem> _inventoryItems;
    ItemCallback _onItemSelected;
    ItemCallback _onItemDeselected;
};

} // namespace warren
