/*
 * Connects the item collection to the profile page around it: the page supplies the player and the
 * shop, and purchase results from the shop refresh the grid.
 */
#include "app/menu/profile/ProfileItemsSubPageContent.h"

#include "app/menu/collection/ItemGrid.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "app/menu/items/Shop.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "engine/ListenWhileAlive.h"

namespace warren {

// The cast is unchecked: this content must be a tab of a ProfilePageContent.
ProfilePageContent& ProfileItemsSubPageContent::ProfilePage() const {
    return *static_cast<ProfilePageContent*>(GetTabbedPageContent());
}

std::string ProfileItemsSubPageContent::UserId() const {
    return ProfilePage().Profile().user.id;
}

void ProfileItemsSubPageContent::OnStart() {
    UserItemCollectionSubPageContent::OnStart();
    PurchaseCoordinatorDelegate& results = ProfilePage().GetShop().Results();
    // A sold item leaves the shown player's collection, so the count on the tab is lowered along
    // with the refresh of the grid.
    _subscriptions.push_back(ListenWhileAlive(*this, results.onPurchaseSuccess, [this](const IStoreProduct&) {
        ProfilePage().OnItemSold();
        Grid().RefreshPages();
    }));
    _subscriptions.push_back(
        ListenWhileAlive(*this, results.onProductRefreshRequired, [this] { Grid().RefreshPages(); }));
}

// Only another player's item that is for sale goes to the shop. The current player's own items for
// sale are handled like the rest, by the base class.
void ProfileItemsSubPageContent::OnItemSelected(const InventoryItem& item, const std::string& name) {
    if (item.IsForSale() && !IsCurrentUser())
        ProfilePage().GetShop().OnBuyPressed(item, nullptr);
    else
        UserItemCollectionSubPageContent::OnItemSelected(item, name);
}

} // namespace warren
