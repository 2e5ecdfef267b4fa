#include "admin/managers/StoreManagerScene.h"

#include "backend/StoreManagers.h"
#include "backend/items/RemoteItemManager.h"

namespace warren {

namespace {

RemoteStoreCatalogManager& Catalogs() {
    return App::Instance()->Client<RemoteStoreCatalogManager>();
}

RemoteStoreProductManager& Products() {
    return App::Instance()->Client<RemoteStoreProductManager>();
}

std::string TitleOf(const StoreCatalog& catalog) {
    return "Catalogue " + std::to_string(catalog.version);
}

void FillItem(Form& form, Item& item) {
    form.AddHeader("The item");
    form.AddText("Skin", item.skinName);
    form.AddEnum("Rarity", item.rarity);
    form.AddText("Since version", item.minAppVersion);
}

} // namespace

void StoreManagerScene::OnAdminLoginComplete() {
    Show([this] { ShowCatalogs(); });
}

void StoreManagerScene::ShowCatalogs() {
    Request<std::vector<StoreCatalog>>(Catalogs().GetStoreCatalogs(this), [this](const std::vector<StoreCatalog>& all) {
        std::vector<AdminRow> rows;
        for (const StoreCatalog& catalog : all) {
            AdminRow row{.title = TitleOf(catalog),
                         .detail = catalog.IsPublished() ? "published" : "draft",
                         .open = [this, catalog] { Show([this, catalog] { ShowProducts(catalog); }); }};
            if (!catalog.IsPublished())
                row.remove = [this, catalog] {
                    Ask("Delete " + TitleOf(catalog) + "?", "DELETE", [this, catalog] {
                        Request<bool>(Catalogs().DeleteStoreCatalog(catalog, this), [this](bool) { ShowAgain(); });
                    });
                };
            rows.push_back(std::move(row));
        }
        SetList("Store", std::move(rows));
        AddListAction("New catalogue", [this] {
            Request<StoreCatalog>(Catalogs().CreateStoreCatalog(this), [this](const StoreCatalog&) { ShowAgain(); });
        });
    });
}

void StoreManagerScene::ShowProducts(const StoreCatalog& shown) {
    Request<StoreCatalog>(Catalogs().GetCatalog(shown, this), [this](const StoreCatalog& catalog) {
        std::vector<AdminRow> rows;
        for (const StoreProduct& product : catalog.storeProducts)
            rows.push_back({.title = product.displayName.empty() ? product.productId : product.displayName,
                            .detail = product.itemClass + ", " + product.FormattedDisplayPrice(),
                            .open = [this, catalog, product] { EditProduct(catalog, product); },
                            .remove =
                                [this, catalog, product] {
                                    Request<bool>(Catalogs().RemoveStoreProduct(catalog, product, this),
                                                  [this](bool) { ShowAgain(); });
                                }});
        SetList(TitleOf(catalog), std::move(rows));
        AddListAction("New product", [this, catalog] { EditProduct(catalog, {}); });
        AddListAction("Add a rabbit...",
                      [this, catalog] { Show([this, catalog] { ShowProductsToAdd(catalog, ItemClass::Rabbit); }); });
        AddListAction("Publish", [this, catalog] {
            Request<StoreCatalog>(Catalogs().PublishCatalog(catalog, this), [this](const StoreCatalog&) {
                Toast::DisplaySuccessText("Published");
                ShowAgain();
            });
        });
    });
}

void StoreManagerScene::ShowProductsToAdd(const StoreCatalog& catalog, const std::string& itemClass) {
    Request<std::vector<StoreProduct>>(
        Products().GetStoreProducts(itemClass, catalog.id, this),
        [this, catalog](const std::vector<StoreProduct>& others) {
            std::vector<AdminRow> rows;
            for (const StoreProduct& product : others)
                rows.push_back(
                    {.title = product.displayName, .detail = product.productId, .open = [this, catalog, product] {
                         Request<bool>(Catalogs().AddStoreProduct(catalog, product, this), [this](bool) { GoBack(); });
                     }});
            SetList("Not in this catalogue", std::move(rows));
        });
}

void StoreManagerScene::EditProduct(const StoreCatalog& catalog, const StoreProduct& product) {
    auto sold = std::make_shared<Sold>(Sold{product, product.AskingPrice(), {}});
    if (const Item* item = RemoteItemManager::GetCachedItem(product.id))
        sold->item = *item;
    EditRecord(product.id.empty() ? "New product" : product.displayName,
               [this, catalog, sold](Form& form) { Fill(form, catalog, sold); });
}

void StoreManagerScene::Fill(Form& form, const StoreCatalog& catalog, const std::shared_ptr<Sold>& sold) {
    StoreProduct& product = sold->product;
    const bool isNew = product.id.empty();
    if (isNew)
        form.AddChoice("Sells",
                       {ItemClass::Rabbit, ItemClass::Ring, ItemClass::Gold, ItemClass::Gem, ItemClass::Hint,
                        ItemClass::SlowTime, ItemClass::LevelSlot},
                       product.itemClass);
    form.AddText("Name", product.displayName);
    form.AddText("Product id", product.productId);
    if (product.IsQuantifiable()) {
        if (!product.quantity)
            product.quantity = 1;
        form.AddNumber("How many", *product.quantity, 1);
    }
    form.AddPrice("Price", sold->price);
    if (sold->item)
        FillItem(form, *sold->item);
    if (isNew) {
        form.AddButton("Create", [this, catalog, sold] {
            Request<StoreProduct>(Catalogs().CreateStoreProduct(catalog, sold->PricedProduct(), this),
                                  [this, catalog](const StoreProduct& created) {
                                      Request<bool>(Catalogs().AddStoreProduct(catalog, created, this), [this](bool) {
                                          CloseRecord();
                                          ShowAgain();
                                      });
                                  });
        });
        return;
    }
    form.AddButton("Save", [this, sold] {
        Request<StoreProduct>(Products().UpdateStoreProduct(sold->PricedProduct(), sold->item, this),
                              [this](const StoreProduct&) {
                                  Toast::DisplaySuccessText("Saved");
                                  ShowAgain();
                              });
    });
}

} // namespace warren
