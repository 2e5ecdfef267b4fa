#include "backend/records/InventoryCalls.h"
#include "backend/records/Market.h"
#include "server/Items.h"
#include "server/Market.h"
#include "server/Plays.h"
#include "server/Products.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/Wardrobe.h"
#include "server/calls/Calls.h"

#include <utility>

namespace warren {

namespace {

void CheckPrice(const Price& seen, const Price& asked) {
    if (seen.amount != asked.amount || seen.currencyType != asked.currencyType)
        throw Refusal{400, "Errors/PRICE_CHANGED", RequestError::Code::InvalidPrice};
}

// Refuses the purchase if the price has changed. The player may pay the product's own price or, if there is one, that
// of `itemClassProduct`.
void CheckPrice(const Price& seen, const Products::Product& product) {
    if (!product.itemClassProduct || seen != product.itemClassProduct->AskingPrice())
        CheckPrice(seen, product.AskingPrice());
}

// Checks that the player can buy the product, but takes no payment yet. The player gets `subStoreProduct` if there is
// one, otherwise `storeProduct`.
CreatePurchaseResponse CreatePurchase(Call& call, const CreatePurchaseRequest& request) {
    const Purchase& wish = request.purchase;
    const Products::Product product =
        Products::Find(call, wish.subStoreProduct.empty() ? wish.storeProduct : wish.subStoreProduct);
    CheckPrice(request.price, product);
    Player player = Players::LoadCaller(call);
    Products::CheckNotOwned(call, player, product);
    Market::Pay(player, request.price);

    // Limits the number of unpaid purchases of a product by reusing an old one.
    constexpr int64_t MostUnpaid = 20;
    Rows begun = call.data.Select("SELECT id FROM purchases WHERE user = ? AND product = ? AND NOT isPaid "
                                  "LIMIT 1 OFFSET ?",
                                  call.userId, product.id, MostUnpaid - 1);
    const CreatePurchaseResponse response{begun.Next() ? begun.Text(0) : Secrets::NewId()};
    call.data.Run("INSERT INTO purchases (id, user, product, price, currency) VALUES (?, ?, ?, ?4, ?5) "
                  "ON CONFLICT DO UPDATE SET price = ?4, currency = ?5",
                  response.id, call.userId, product.id, request.price.amount,
                  static_cast<int64_t>(request.price.currencyType));
    return response;
}

// Takes the payment and gives the player the product. If the purchase is already paid, returns the same response
// without another payment.
ValidateResponse Validate(Call& call) {
    const std::string& id = call.arguments[0];
    Rows purchase = call.data.Select("SELECT product, price, currency, isPaid FROM purchases WHERE id = ? AND user = ?",
                                     id, call.userId);
    if (!purchase.Next())
        throw Refusal{404, "Errors/BAD_REQUEST"};
    const std::string productId = purchase.Text(0);
    Player player = Players::LoadCaller(call);
    if (purchase.Integer(3) == 0) {
        const Products::Product product = Products::Find(call, productId);
        const Price price{purchase.Integer(1), static_cast<CurrencyType>(purchase.Integer(2))};
        CheckPrice(price, product);
        Products::CheckNotOwned(call, player, product);
        Market::Pay(player, price);
        if (const std::string item = Products::Grant(call, player, product); !item.empty())
            Wardrobe::WearNew(call, player, item);
        Players::Save(call, player);
        call.data.Run("UPDATE purchases SET isPaid = 1 WHERE id = ?", id);
    }
    ValidateResponse response;
    response.purchaseId = id;
    response.storeProductId = productId;
    response.inventory = player.data.inventory;
    response.itemsCount = player.data.itemsCount;
    response.equippedRabbit = player.data.equippedRabbit;
    if (std::string thing = Products::BuilderItemIn(call.data, productId); !thing.empty())
        response.purchasedBuilderItemIds.push_back(std::move(thing));
    return response;
}

RedeemResponse Redeem(Call& call, const RedeemRequest& request) {
    Player player = Players::LoadCaller(call);
    if (request.productId == RedeemRequest::LevelPlays) {
        Plays::Refill(player);
    } else {
        const StoreProduct product = Products::FindByProductId(call, request.productId);
        CheckPrice({0, product.currencyType}, product.AskingPrice());
        Products::CheckNotOwned(call, player, product);
        Products::Grant(call, player, product);
        call.data.Run("INSERT INTO purchases (id, user, product, price, currency, isPaid) VALUES (?, ?, ?, 0, 0, 1)",
                      Secrets::NewId(), call.userId, product.id);
    }
    Players::Save(call, player);
    return {player.data.inventory};
}

PurchaseUserItemResponse PurchaseUserItem(Call& call, const PurchaseUserItemRequest& request) {
    Market::EndOldListings(call);
    const InventoryItem item = Items::Find(call, request.inventoryItemId);
    if (item.user == call.userId)
        throw Refusal{400, "Errors/ALREADY_PURCHASED", RequestError::Code::AlreadyPurchased};
    if (!item.IsForSale())
        throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
    CheckPrice(request.price, item.AskingPrice());
    Player buyer = Players::LoadCaller(call);
    Market::Pay(buyer, request.price);
    Market::Sell(call, item.id, call.userId);
    Items::UpdatePlayer(call, buyer);
    Wardrobe::WearNew(call, buyer, item.id);
    Players::Save(call, buyer);
    Player seller = Players::Load(call, item.user);
    Items::UpdatePlayer(call, seller);
    Players::Save(call, seller);
    return {buyer.data.inventory, buyer.data.itemsCount, seller.data.itemsCount, buyer.data.equippedRabbit};
}

} // namespace

void AddPurchaseCalls(Router& router) {
    router.Add("POST /purchases", Access::Player, CreatePurchase, Keep::ForRetries);
    router.Add("PUT /purchases/{purchase}/validate", Access::Player, Validate, Keep::ForRetries);
    router.Add("POST /purchases/market", Access::Player, PurchaseUserItem, Keep::ForRetries);
    router.Add("POST /inventory/redeem", Access::Player, Redeem, Keep::ForRetries);
}

} // namespace warren
