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

// Whatever a page can sell: the game's products, and what players have listed.
using Purchasable = std::variant<StoreProduct, InventoryItem, UserMarketProduct>;

// Lets a page of the menu sell: it asks the player before it takes gems or gold.
class Shop final : public Component {
public:
    // For the page, with all that a purchase takes.
    static Shop& AddTo(PulloutPageContent& page);

    // `subStoreProductId` is the part that the player wants of a product that stands for several.
    void OnBuyPressed(const Purchasable& product, Button* buyButton, const std::string& subStoreProductId = {});

    // Of what he has already: he may want to wear it, or another.
    void OnOwnedPressed(const StoreProduct& product, Button* buyButton, const std::string& subStoreProductId);

    // Whoever sells has asked the player already.
    void Buy(const StoreProduct& product);

    // How purchases of this page have ended.
    PurchaseCoordinatorDelegate& Results() const { return *_results; }
    // The last that he has asked for; none for what can't be worn.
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
