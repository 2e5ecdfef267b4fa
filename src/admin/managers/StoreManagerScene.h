#pragma once

#include "admin/toolkit/AdminManagerScene.h"
#include "backend/StoreManagers.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/records/Item.h"
#include "backend/records/StoreCatalog.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class StoreProductEditor;

// Edits what the game sells. Products belong to catalogues, and players see the newest published one.
class StoreManagerScene final : public AdminManagerScene {
    void OnAdminLoginComplete() override;

    void DisplayStoreCatalogsMenu();
    void ListCatalogs(const std::vector<StoreCatalog>& all);
    AdminRow DescribeCatalog(const StoreCatalog& catalog);
    void DisplayStoreCatalog(const std::string& catalogId);
    void AskToTakeOut(const StoreCatalog& catalog, const StoreProduct& product);
    void AddProductActions(const StoreCatalog& catalog);
    void SetCatalogRecord(const StoreCatalog& catalog);
    void ShowProductsToAdd(const StoreCatalog& catalog);
    void AskToDelete(const StoreProduct& product);
    void CreateProduct(const StoreCatalog& catalog);
    // Fetches the product's current version before it opens the page.
    void EditStoreProduct(const StoreCatalog& catalog, const StoreProduct& product);
    void DisplayEditMenu(const StoreCatalog& catalog, const StoreProduct& product);
    void DisplayEditMenu(const StoreCatalog& catalog, const StoreProduct& product, const std::optional<Item>& item);
    // The product as the backend last sent or accepted it.
    using Stored = std::shared_ptr<UpdateStoreProductRequest>;
    void SaveProduct(const StoreCatalog& catalog, const Stored& stored,
                     const std::shared_ptr<StoreProductEditor>& editor);
    void OnStoreProductUpdated(const StoreCatalog& catalog, const StoreProduct& saved);
    void Publish(const StoreCatalog& catalog);
    void NotifyPlayers();
    RemoteStoreCatalogManager& Catalogs() const { return AppOf(*this).Client<RemoteStoreCatalogManager>(); }
    RemoteStoreProductManager& Products() const { return AppOf(*this).Client<RemoteStoreProductManager>(); }
    RemoteItemManager& StoredItems() const { return AppOf(*this).Client<RemoteItemManager>(); }

    StoreCatalog _published;                    // the catalogue that players see
    std::string _itemClass = ItemClass::Rabbit; // class of the listed products
};

} // namespace warren
