#pragma once

#include "app/menu/SubPageContent.h"
#include "backend/records/Market.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "shell/menu/PageableDataSource.h"
#include "ui/ScrollList.h"

#include <string>
#include <vector>

namespace warren {

class NFTItemsSubPageContent;
class PageLoader;
class Shop;
class ToggleGroup;

// Shows what can be bought: first the products of the game, then what players have listed, cheapest first.
class MarketSubPageContent final : public SubPageContent, public ScrollListDelegate {
public:
    std::string PageEventId() const override { return "MARKET"; }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { _subscriptions.clear(); }

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    enum class RowKind { Info, Product, Listing };

    struct RowPlace {
        RowKind kind;
        size_t index = 0; // position among the products, or among the listings
    };

    RowPlace PlaceOf(int dataIndex) const;
    static std::string_view TemplateOf(RowKind kind);
    CellView& ProductCell(ScrollList& list, const StoreProductWithClassProduct& product);
    CellView& ListingCell(ScrollList& list, const InventoryItem& item);

    void ReloadPage();
    void Renew();
    // Loads the products of the game first, then the next page of players' listings.
    Routine Load();
    Routine FetchStoreProducts();
    Routine LoadListings();
    void OnSellerPressed(const std::string& userId);
    void OnPurchaseSuccess();
    void OnItemProductExpired(const StoreProduct& product);

    ScrollList* _list = nullptr;
    NFTItemsSubPageContent* _nftItems = nullptr; // shown instead of the list if the currency is ether
    ToggleGroup* _ringPreviews = nullptr;
    Shop* _shop = nullptr;
    std::vector<StoreProductWithClassProduct> _storeProducts;
    std::vector<std::string> _ownedProducts; // ids
    PageableDataSource<GetInventoryItemsResponse> _listings;
    PageLoader* _loader = nullptr;
    bool _hasProducts = false; // false until the products for the current filter are loaded
    bool _staysInPlace = false;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
