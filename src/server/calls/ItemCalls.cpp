#include "backend/records/Market.h"
#include "backend/records/Notification.h"
#include "server/Changes.h"
#include "server/Content.h"
#include "server/EditConflicts.h"
#include "server/Items.h"
#include "server/Notifications.h"
#include "server/Products.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

Item WithSupply(const Call& call, Item item) {
    item.remainingSupply = Items::RemainingSupply(call.data, item).value_or(0);
    item.isAvailable = Items::IsAvailable(call, item);
    return item;
}

// Returns the drafts of all items, or of the one that the given product sells.
JsonText GetItems(Call& call) {
    const std::string_view product = call.Query("storeProduct");
    std::vector<Item> items;
    for (const Content::Draft& draft : Content::Drafts(call.data, ContentKind::Item)) {
        const auto item = FromStored<Item>(draft.json);
        if (product.empty())
            items.push_back(WithSupply(call, item));
        else if (item.storeProduct == product)
            return {ToJson(WithSupply(call, item))};
    }
    if (!product.empty())
        throw Refusal{404, "Errors/SOLD_OUT"};
    return {ToJson(items)};
}

// Changes the draft of an item. Players get it when its catalogue is published.
Item UpdateItem(Call& call, const JsonText& changes) {
    const std::string& id = call.arguments[0];
    const auto known = FromStored<Item>(Content::FindDraft(call.data, ContentKind::Item, id).json);
    Item item = known;
    item.availability.reset(); // clears optional members first, because the client leaves out empty ones
    item.minAppVersion.clear();
    ReadChanges(changes, item);
    EditConflicts::Check(call, known, item);
    Content::CheckAmount(item.initialSupply);
    item.id = id;
    item.storeProduct = known.storeProduct;
    Content::Save(call.data, ContentKind::Item, id, ToJson(item));
    return WithSupply(call, item);
}

bool NotifyNewItems(Call& call) {
    Notification notification;
    notification.type = NotificationType::NewItems;
    Notifications::TellEverybody(call, notification);
    return true;
}

// Lists the products for sale, and marks the notifications of new items as seen.
GetStoreProductsResponse GetStoreProducts(Call& call) {
    const std::string currencies = "," + std::string(call.Query("currencyTypes")) + ",";
    const auto isFor = [&currencies](const StoreProduct& product) {
        if (product.AskingPrice().IsFree()) // free products match every currency
            return true;
        const std::string currency = "," + std::to_string(static_cast<int32_t>(product.currencyType)) + ",";
        return currencies.find(currency) != std::string::npos;
    };
    GetStoreProductsResponse response;
    for (Products::Product& product : Products::OnShow(call)) {
        if (isFor(product))
            product.itemClassProduct = nullptr; // leaves out the class's price: the product's own price is enough
        if (product.itemClass == call.Query("itemClass") &&
            (isFor(product) || (product.itemClassProduct && isFor(*product.itemClassProduct))))
            response.storeProducts.push_back(std::move(product));
    }
    Rows owned = call.data.Select("SELECT DISTINCT json ->> 'storeProduct' FROM inventoryItems WHERE user = ?1 "
                                  "AND itemClass = ?2 AND json ->> 'storeProduct' <> ''",
                                  call.userId, call.Query("itemClass"));
    while (owned.Next())
        response.ownedProducts.push_back(owned.Text(0));
    Notifications::MarkSeen(call, NotificationType::NewItems);
    return response;
}

} // namespace

void AddItemCalls(Router& router) {
    router.Add("GET /items", Access::Admin, GetItems);
    router.Add("PUT /items/{item}", Access::Admin, UpdateItem);
    router.Add("PUT /items/notifyNewItems", Access::Admin, NotifyNewItems);
    router.Add("GET /items/storeProducts", Access::Player, GetStoreProducts);
}

} // namespace warren
