#include "app/menu/items/ItemsPageContent.h"

#include "app/menu/SubPageData.h"
#include "app/menu/items/MarketSubPageContent.h"
#include "app/menu/items/PurchasableDelegate.h"

namespace warren {

void ItemsPageContent::OnCreate() {
    TabbedPageContent::OnCreate();
    _shop = &PurchasableDelegate::AddTo(*this);
    AddTab<MarketSubPageContent>(SubPageData::MarketPageData);
}

} // namespace warren
