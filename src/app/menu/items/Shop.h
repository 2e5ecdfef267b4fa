#pragma once

#include "backend/items/Purchaser.h"
#include "backend/records/Inventory.h"
#include "backend/records/Market.h"
#include "engine/Component.h"

#include <memory>
#include <optional>
#include <string>
#include <variant>

namespace warren {

class Button;
class PulloutPageContent;
class PurchaseCoordinator;
class PurchaseCoordinatorDelegate;

// What a page can sell: products of the game, and items that players have listed.
using Purchasable = std::variant<StoreProduct, InventoryItem, UserMarketProduct>;

// Sells products on a page of the menu. Asks for confirmation before it takes gems or gold.
class Shop final : public Component {
public:
    // Adds a shop to the page, and the components that a purchase needs.
    static Shop& AddTo(PulloutPageContent& page);

    // `subStoreProductId` is the item that the player has chosen, if the product offers several.
    void OnBuyPressed(const Purchasable& product, Button* buyButton, const std::string& subStoreProductId = {});

    // Asks whether the player wants to equip the item that they already own, or buy another one.
    void OnOwnedPressed(const StoreProduct& product, Button* buyButton, const std::string& subStoreProductId);

    // Buys without asking. The caller must have asked the player.
    void Buy(const StoreProduct& product);

    // Has events for the results of purchases on this page.
    PurchaseCoordinatorDelegate& Results() const { return *_results; }
    // The rabbit or ring of the last purchase. Empty if it was something else.
    const std::optional<ItemInfo>& OrderedItem() const { return _orderedItem; }

    void OnCreate() override;

private:
    struct Order {
        Purchasable product;
        std::string subStoreProductId;
        std::shared_ptr<IPurchaser> purchaser;
    };

    void DisplayConfirmBuyActionSheet(const Order& order, const std::string& displayName);
    void Buy(const Order& order);

    PurchaserFactory _purchaserFactory;
    PulloutPageContent* _page = nullptr;
    PurchaseCoordinator* _coordinator = nullptr;
    PurchaseCoordinatorDelegate* _results = nullptr;
    std::optional<ItemInfo> _orderedItem;
};

} // namespace warren
