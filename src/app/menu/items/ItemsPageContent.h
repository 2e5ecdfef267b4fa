#pragma once

#include "app/menu/TabbedPageContent.h"

namespace warren {

class PurchasableDelegate;

// The shop.
class ItemsPageContent final : public TabbedPageContent {
public:
    PurchasableDelegate& Shop() const { return *_shop; }

    void OnCreate() override;

private:
    PurchasableDelegate* _shop = nullptr;
};

} // namespace warren
