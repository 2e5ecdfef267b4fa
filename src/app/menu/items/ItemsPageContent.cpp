/*
 * Builds a tabbed page whose tabs share one shop. Creation adds the shop and the tabs, and the
 * start then sets the badge on the market's tab for the first time. After that, each update of the
 * badges raises an event that sets it again.
 */
#include "app/menu/items/ItemsPageContent.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/items/Shop.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/Element.h"
#include "ui/Toggle.h"
#include "ui/panels/NotificationBadge.h"

namespace warren {

void ItemsPageContent::OnCreate() {
    TabbedPageContent::OnCreate();
    HideTitleIfLow();
    staticTitleText = true;
    // Set before the tabs are added, because GetShop() dereferences this pointer without a check
    // and the market's content calls it when it starts.
    _shop = &Shop::AddTo(*this);
    Child<Element>(*this, "inventory").Owner().AddComponent<InventoryHeader>();
    SetTabs(AppOf(*this).Pages(), {SubPageData::MarketPageData, SubPageData::MyItemsPageData});
    _badgesUpdated = ListenWhileAlive(*this, AppOf(*this).Client<RemoteNotificationsManager>().onBadgesUpdated,
                                      [this](bool) { ShowNews(); });
}

void ItemsPageContent::OnStart() {
    TabbedPageContent::OnStart();
    ShowNews();
}

void ItemsPageContent::OpenMarket(PulloutMenu& menu) {
    // LoadPage() may return null, and then no tab is selected.
    if (auto* page = PulloutMenuExtensions::LoadPage<ItemsPageContent>(menu, ZBPageData::ItemsPageData()))
        page->SelectSubPageData(SubPageData::MarketPageData);
}

// Marks the market's tab while the market has new items.
void ItemsPageContent::ShowNews() const {
    const auto& notifications = AppOf(*this).Client<RemoteNotificationsManager>();
    // The badge sits on the tab's header button, so without that button there is nothing to mark.
    if (const Toggle* market = HeaderButtonForSubPageData(SubPageData::MarketPageData))
        market->GetComponent<NotificationBadge>()->SetBadgeEnabled(
            notifications.ShouldEnableNotificationBadge(NotificationType::NewItems));
}

} // namespace warren
