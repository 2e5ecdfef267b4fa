#pragma once

#include "backend/records/Inventory.h"
#include "backend/records/Market.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>

namespace warren {

class PageLoader;
class UserItemProductCell;

// Shows the listing as other players will see it, and what the seller gets. The player must confirm it.
class ConfirmSellItemPageContent final : public PulloutPageContent {
public:
    // `item` must have a price. `onLeave` is called once the item is for sale.
    void Configure(const InventoryItem& item, std::function<void()> onLeave);

    static int64_t FeeOf(int64_t price, float feeRate);

    void OnCreate() override;

private:
    Routine FetchData();
    Routine OnConfirmSellPressed();
    void ShowMarketInfo(const GetMarketInfoResponse& market) const;

    InventoryItem _item;
    std::function<void()> _onLeave;
    PageLoader* _loader = nullptr;
    UserItemProductCell* _listing = nullptr;
    SceneObject* _offer = nullptr; // hidden until the conditions of the market are loaded
};

} // namespace warren
