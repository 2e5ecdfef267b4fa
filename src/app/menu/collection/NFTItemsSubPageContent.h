#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Inventory.h"
#include "backend/records/Market.h"
#include "engine/Component.h"

#include <string>

namespace warren {

class ItemGrid;

// The part of the market that shows unique items, and their owners.
class NFTItemsSubPageContent final : public Component {
public:
    void LoadPageContent();

    void OnCreate() override;

private:
    Task<RequestResult<GetInventoryItemsResponse>> Fetch(int page) const;
    std::string AddressOf(const InventoryItem& item) const;
    void DisplayItemOptions(const InventoryItem& item, const std::string& name);
    void OnViewUserPressed(const std::string& userId);

    ItemGrid* _grid = nullptr;
};

} // namespace warren
