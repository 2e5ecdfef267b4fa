/*
 * Runs each purchase as a background coroutine and reports its outcome to the delegate. A paid
 * product passes through four steps: initializing the purchaser, creating the purchase, paying and
 * validating. Free products and items of other players need a single request. All paths share
 * `_activity`, which is taken before the coroutine starts and released just before the delegate
 * hears the result. Configure has to come first, since both entry points assert the managers.
 */
#include "backend/items/PurchaseCoordinator.h"

#include "backend/JsonMerge.h"
#include "backend/items/RemoteInventoryManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "core/Logger.h"

#include <cassert>
#include <utility>

namespace warren {

namespace {

constexpr auto Annotation = "CLIENT_APP";
constexpr auto LogTag = "PurchaseCoordinator";

// The purchaser's data is merged in last, as JSON, so a payment method can add fields such as
// `paymentMethod` without this code knowing about them.
Purchase Draft(const IPurchaser& purchaser, const StoreProduct& product, std::string subStoreProductId) {
    Purchase draft;
    draft.storeProduct = product.id;
    draft.subStoreProduct = std::move(subStoreProductId);
    draft.annotation = Annotation;
    return *MergeWithJson(draft, ToJson(purchaser.PurchaseData()));
}

} // namespace

void PurchaseCoordinator::Configure(RemotePurchaseManager& purchases, RemoteInventoryManager& inventory) {
    _purchases = &purchases;
    _inventory = &inventory;
}

void PurchaseCoordinator::PurchaseProduct(std::shared_ptr<IPurchaser> purchaser, StoreProduct storeProduct,
                                          std::string subStoreProductId) {
    assert(_purchases && _inventory);
    _activity = displayActivity ? displayActivity() : nullptr;
    // The price picks the path: 0 goes to Redeem and leaves the purchaser unused, while 50 goes to
    // Buy. The returned task is discarded, so the outcome shows only through the delegate.
    if (storeProduct.price == 0)
        static_cast<void>(Redeem(std::move(storeProduct)));
    else
        static_cast<void>(Buy(std::move(purchaser), std::move(storeProduct), std::move(subStoreProductId)));
}

void PurchaseCoordinator::PurchaseUserItem(InventoryItem item) {
    assert(_purchases && _inventory);
    _activity = displayActivity ? displayActivity() : nullptr;
    static_cast<void>(BuyUserItem(std::move(item)));
}

// Carries out the steps of a purchase. Stops if this component is disabled in the meantime: the next result then has
// neither `success` nor `failure`.
Task<bool> PurchaseCoordinator::Buy(std::shared_ptr<IPurchaser> purchaser, StoreProduct product,
                                    std::string subStoreProductId) {
    // The coroutine can outlive this component, so `self` is tested after each wait on the
    // purchaser, which knows nothing of the component. Waits on `_purchases` pass `this` as the
    // requester instead, and are covered by testing the result.
    const Ref<PurchaseCoordinator> self = this;
    if (const auto failure = co_await purchaser->InitializePurchaser(product)) {
        if (self && self->IsEnabled())
            self->Fail(self->_activePurchase ? &*self->_activePurchase : nullptr, product, *failure);
        co_return false;
    }
    if (!self || !self->IsEnabled() || !self->_purchases)
        co_return false;

    Logger::Info(LogTag, "Initialized purchase, creating purchase on server...    ");
    Purchase purchase = Draft(*purchaser, product, std::move(subStoreProductId));
    self->_activePurchase = purchase;
    const auto created = co_await self->_purchases->CreatePurchase({purchase, product.AskingPrice()}, this);
    if (created.failure)
        self->Fail(&purchase, product, *created.failure);
    if (!created.success)
        co_return false;
    // The id comes from the server's answer, so paying and validating have to use this updated
    // copy and not the draft.
    purchase.id = created.success->responseObject.id;
    self->_activePurchase = purchase;

    Logger::Info(LogTag, "Purchase created, paying for purchase...");
    const IPurchaser::Payment payment = co_await purchaser->PayForPurchase(purchase, *self->_purchases);
    if (!self || !self->IsEnabled() || !self->_purchases)
        co_return false;
    if (payment.failure) {
        self->Fail(&purchase, product, *payment.failure);
        co_return false;
    }

    Logger::Info(LogTag, "Payment complete, validating...");
    const auto validated = co_await self->_purchases->Validate(purchase, payment.data, this);
    if (!validated.success && !validated.failure)
        co_return false;
    // The purchaser hears of success and failure alike, and before the delegate does.
    purchaser->OnValidationComplete(purchase, validated);
    if (validated.failure) {
        self->Fail(&purchase, product, *validated.failure);
        co_return false;
    }
    Logger::Info(LogTag, "Validation complete");
    // Released before the delegate runs: if the page starts another purchase from its callback, a
    // later reset would drop the activity of that new purchase.
    self->_activity.reset();
    if (self->delegate)
        self->delegate->PurchaseComplete(&purchase, product, validated.success->responseObject.purchaseMessage,
                                         validated.success->responseObject);
    co_return true;
}

Task<bool> PurchaseCoordinator::Redeem(StoreProduct product) {
    // Sends the product's `productId`, whereas Draft uses its `id`. If the component is disabled
    // meanwhile, the result is empty and the method ends without touching a member.
    const auto result = co_await _inventory->RedeemProduct({product.productId, Annotation}, this);
    if (result.failure)
        Fail(_activePurchase ? &*_activePurchase : nullptr, product, *result.failure);
    if (!result.success)
        co_return false;
    _activity.reset();
    if (delegate)
        delegate->RedeemComplete(product);
    co_return true;
}

Task<bool> PurchaseCoordinator::BuyUserItem(InventoryItem item) {
    const auto result = co_await _purchases->PurchaseUserItem(item.id, item.AskingPrice(), this);
    if (result.failure)
        Fail(nullptr, item, *result.failure);
    if (!result.success)
        co_return false;
    _activity.reset();
    if (delegate)
        delegate->PurchaseComplete(nullptr, item, {}, result.success->responseObject);
    co_return true;
}

void PurchaseCoordinator::Fail(const Purchase* purchase, const IStoreProduct& product,
                               const RequestFailureInfo& failure) {
    _activity.reset();
    if (delegate)
        delegate->PurchaseStepFailed(purchase, product, failure);
}

} // namespace warren
