#include "app/menu/items/ItemsPageContent.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/SubPageData.h"
#include "app/menu/collection/UserItemCollectionSubPageContent.h"
#include "app/menu/items/MarketSubPageContent.h"
#include "app/menu/items/PurchasableDelegate.h"
#include "ui/Child.h"

namespace warren {

void ItemsPageContent::OnCreate() {
    TabbedPageContent::OnCreate();
    staticTitleText = true;
    _shop = &PurchasableDelegate::AddTo(*this);
    Child<Element>(*this, "inventory").Owner().AddComponent<InventoryHeader>();
    AddTab<MarketSubPageContent>(SubPageData::MarketPageData);
    AddTab<MyItemsSubPageContent>(SubPageData::MyItemsPageData);
}

} // namespace warren
