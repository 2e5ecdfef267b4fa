#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "backend/records/Item.h"
#include "backend/records/StoreCatalog.h"

#include <memory>
#include <optional>

namespace warren {

// What the game sells. Products are put together in a catalogue; players see the one that was published last.
class StoreManagerScene final : public AdminManagerScene {
    // A product, and the item that it sells if that is one of its kind.
    struct Sold {
        StoreProduct product;
        Price price;
        std::optional<Item> item;

        StoreProduct PricedProduct() const {
            StoreProduct priced = product;
            priced.price = static_cast<int32_t>(price.amount);
            priced.currencyType = price.currencyType;
            return priced;
        }
    };

    void OnAdminLoginComplete() override;

    void ShowCatalogs();
    void ShowProducts(const StoreCatalog& catalog);
    void ShowProductsToAdd(const StoreCatalog& catalog, const std::string& itemClass);
    void EditProduct(const StoreCatalog& catalog, const StoreProduct& product);
    void Fill(Form& form, const StoreCatalog& catalog, const std::shared_ptr<Sold>& sold);
};

} // namespace warren
