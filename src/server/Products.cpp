#include "server/Products.h"

#include "engine/OrderedMap.h"
#include "server/Content.h"
#include "server/Items.h"

#include <algorithm>

namespace warren::Products {

namespace {

// The rabbit or ring that the product sells.
const Item* ItemOf(const OrderedMap<Item>& itemById, const StoreProduct& product) {
    const auto entry = std::ranges::find_if(
        itemById, [&](const auto& idAndItem) { return idAndItem.second.storeProduct == product.id; });
    return entry == itemById.end() ? nullptr : &entry->second;
}

} // namespace

std::vector<StoreProduct> Available(const Call& call) {
    const auto itemById = Content::All<Item>(call.data, ContentKind::Item);
    std::vector<StoreProduct> products;
    for (auto& [id, product] : Content::All<StoreProduct>(call.data, ContentKind::StoreProduct)) {
        if (!product.IsQuantifiable()) {
            const Item* item = ItemOf(itemById, product);
            if (!item || !Items::IsAvailable(call, *item))
                continue;
            product.remainingSupply = Items::RemainingSupply(call, *item);
        }
        products.push_back(product);
    }
    return products;
}

StoreProduct Find(const Call& call, std::string_view id) {
    for (StoreProduct& product : Available(call)) {
        if (product.id == id)
            return product;
    }
    const bool isSoldOut = Content::All<StoreProduct>(call.data, ContentKind::StoreProduct).Find(id) != nullptr;
    throw Refusal{isSoldOut ? 400 : 404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
}

StoreProduct FindByProductId(const Call& call, std::string_view productId) {
    for (StoreProduct& product : Available(call)) {
        if (product.productId == productId)
            return product;
    }
    throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
}

void CheckNotOwned(const Call& call, const StoreProduct& product) {
    if (!product.isConsumable.value_or(false) &&
        call.data.Select("SELECT 1 FROM purchases WHERE user = ? AND product = ? AND isPaid", call.userId, product.id)
            .Next())
        throw Refusal{400, "Errors/ALREADY_PURCHASED", RequestError::Code::AlreadyPurchased};
}

void Grant(const Call& call, Player& player, const StoreProduct& product) {
    if (product.IsQuantifiable()) {
        Players::Give(player, product.itemClass, product.quantity.value_or(1));
        return;
    }
    const auto itemById = Content::All<Item>(call.data, ContentKind::Item);
    const Item* item = ItemOf(itemById, product);
    if (!item)
        throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
    for (int32_t i = 0; i < product.quantity.value_or(1); ++i)
        Items::Issue(call, player.user.id, *item);
    Items::Settle(call, player);
}

} // namespace warren::Products
