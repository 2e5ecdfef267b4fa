#pragma once

#include "app/menu/TabbedPageContent.h"
#include "engine/Event.h"

namespace warren {

class Shop;

// The shop.
class ItemsPageContent final : public TabbedPageContent {
public:
    // With the tab where things are for sale.
    static void OpenMarket(PulloutMenu& menu);

    Shop& GetShop() const { return *_shop; }

    void OnCreate() override;
    void OnStart() override;

private:
    void ShowNews() const;

    Shop* _shop = nullptr;
    Subscription _badgesUpdated;
};

} // namespace warren
