#include "app/menu/items/ItemsPageContent.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/SubPageData.h"
#include "app/menu/items/PurchasableDelegate.h"
#include "shell/App.h"
#include "ui/Child.h"

namespace warren {

void ItemsPageContent::OnCreate() {
    TabbedPageContent::OnCreate();
    staticTitleText = true;
    _shop = &PurchasableDelegate::AddTo(*this);
    Child<Element>(*this, "inventory").Owner().AddComponent<InventoryHeader>();
    SetTabs(App::Instance()->Pages(), {SubPageData::MarketPageData, SubPageData::MyItemsPageData});
}

} // namespace warren
