#pragma once

#include "app/menu/TabbedPageContent.h"
#include "engine/Event.h"

namespace warren {

class Shop;

// The page for items, with tabs for the market and for what the player owns.
class ItemsPageContent final : public TabbedPageContent {
public:
    // Opens the page on the tab of the market.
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
