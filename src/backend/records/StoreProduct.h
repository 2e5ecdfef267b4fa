#pragma once

#include "core/IntExtensions.h"
#include "engine/RecordFwd.h"
#include "level/Price.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

namespace warren {

class Component;

// Whatever can be bought, from the game or from another player.
class IStoreProduct {
public:
    // Told the name, or an empty text for an unknown one.
    using NameCompletion = std::function<void(const std::string& name)>;

    virtual ~IStoreProduct() = default;
    virtual const std::string& ItemClassName() const = 0;
    virtual void SetItemClassName(std::string itemClass) = 0;
    virtual Price AskingPrice() const = 0; // free when it isn't for sale
    virtual void SetAskingPrice(const Price& price) = 0;
    CurrencyType AskingCurrencyType() const { return AskingPrice().currencyType; }
    void SetAskingCurrencyType(CurrencyType currency) { SetAskingPrice({AskingPrice().amount, currency}); }
    virtual std::string FormattedDisplayPrice() const = 0;
    // Tells nobody when the caller is gone by then.
    virtual void GetDisplayName(Component* caller, const NameCompletion& completion) const = 0;
};

// One offer of the store or of an encounter.
struct StoreProduct : IStoreProduct {
    std::string id;
    std::string displayPrice; // for currencies that are not shown as a number
    std::string itemClass;
    std::string productId; // a dotted name
    std::string displayName;
    std::optional<bool> isConsumable; // can be bought again and again
    std::optional<int32_t> quantity;  // units of the item class that one purchase gives
    int32_t price = 0;
    CurrencyType currencyType = CurrencyType::Free;
    std::optional<int32_t> remainingSupply;
    std::string expiresAt; // ISO 8601

    // Sold in counts.
    bool IsQuantifiable() const;
    // "Gems", "Hints", "Gold".
    std::string ItemClassWithPlural() const;

    const std::string& ItemClassName() const override { return itemClass; }
    void SetItemClassName(std::string name) override { itemClass = std::move(name); }
    Price AskingPrice() const override { return {price, currencyType}; }
    void SetAskingPrice(const Price& asked) override {
        price = IntExtensions::ToInt32(asked.amount);
        currencyType = asked.currencyType;
    }
    std::string FormattedDisplayPrice() const override;
    void GetDisplayName(Component* caller, const NameCompletion& completion) const override;

    // Whether it is the same offer, however many are left of it and however long.
    friend bool operator==(const StoreProduct& a, const StoreProduct& b);
    int32_t GetHashCode() const;
};

// As the market lists what the game sells.
struct StoreProductWithClassProduct : StoreProduct {
    // Stands for all products of the class: it is what one buys, and the product is chosen with it.
    std::shared_ptr<StoreProduct> itemClassProduct;
};

template<> Record<StoreProduct> Describe();
template<> Record<StoreProductWithClassProduct> Describe();

} // namespace warren
