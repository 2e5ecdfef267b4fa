#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Market.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {

class Button;
class ItemGrid;
class MergeRecipe;
class NonConsumableItemCardToggle;

// Lets the player choose rabbits or rings to merge into a rarer one. All chosen items must have the same rarity.
class MergeItemsPageContent final : public PulloutPageContent {
public:
    // Opens this page. Its back button leads to the page that was open before.
    static void Open(PulloutMenu& menu, const std::string& itemClass);

    // `back` leads to the previous page.
    void Configure(const std::string& itemClass, std::function<void()> back);

    void OnCreate() override;
    void OnStart() override;

private:
    static Task<RequestResult<GetInventoryItemsResponse>> Fetch(Ref<MergeItemsPageContent> self, int page);
    void OnItemSelected(const InventoryItem& item);
    void OnItemDeselected(const InventoryItem& item);
    void ShowWhatIsMissing() const;
    void OnSelectionChanged() const;
    void UpdateCard(NonConsumableItemCardToggle& card, const InventoryItem& item) const;
    void OnMergePressed() const;
    Routine FetchRaffle();

    std::string _itemClass;
    std::function<void()> _back;
    size_t _requiredItemCount = 0; // 0 before the first response
    size_t _missingItemCount = 0;  // how many the player still has to get
    std::vector<InventoryItem> _selectedItems;
    ItemGrid* _grid = nullptr;
    MergeRecipe* _recipe = nullptr;
    Button* _merge = nullptr;
};

} // namespace warren
