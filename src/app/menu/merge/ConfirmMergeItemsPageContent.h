#pragma once

#include "backend/records/Inventory.h"
#include "backend/records/InventoryCalls.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>
#include <vector>

namespace warren {

class NonConsumableItemCardToggle;
class RewardItemDisplay;

// Shows the chosen items and a present. When the player confirms, the items hop into the present, which then opens with
// the merged item.
class ConfirmMergeItemsPageContent final : public PulloutPageContent {
public:
    // `back` leads to the selection, `done` to the player's items.
    void Configure(const std::vector<InventoryItem>& selected, const std::function<void()>& back,
                   std::function<void()> done);

    void OnCreate() override;
    void OnEnable() override;

private:
    Routine Merge();
    void HideOptions() const;
    Routine HopIntoPresent();
    void OnItemRevealed();
    void DisplayDone();

    std::vector<InventoryItem> _selectedItems;
    std::function<void()> _done;
    std::vector<NonConsumableItemCardToggle*> _cards;
    RewardItemDisplay* _present = nullptr;
    MergeItemsResponse _merged;
    Subscription _sheetDismissed;
};

} // namespace warren
