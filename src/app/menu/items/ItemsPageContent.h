#pragma once

#include "app/menu/TabbedPageContent.h"
#include "engine/Event.h"

namespace warren {

class PurchasableDelegate;

// The shop.
class ItemsPageContent final : public TabbedPageContent {
public:
    PurchasableDelegate& Shop() const { return *_shop; }

    void OnCreate() override;
    void OnStart() override;

private:
    void ShowNews() const;

    PurchasableDelegate* _shop = nullptr;
    Subscription _badgesUpdated;
};

} // namespace warren
