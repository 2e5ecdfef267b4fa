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

// Anything that can be bought from the game or from another player.
class IStoreProduct {
public:
    // Called with the name, or with an empty text if it is unknown.
    using NameCompletion = std::function<void(const std::string& name)>;

    virtual ~IStoreProduct() = default;
    virtual const std::string& ItemClassName() const = 0;
    virtual void SetItemClassName(std::string itemClass) = 0;
    virtual Price AskingPrice() const = 0; // empty if the item is free or isn't for sale
    virtual void SetAskingPrice(const Price& price) = 0;
    CurrencyType AskingCurrencyType() const { return AskingPrice().currencyType; }
    void SetAskingCurrencyType(CurrencyType currency) { SetAskingPrice({AskingPrice().amount, currency}); }
    virtual std::string FormattedDisplayPrice() const = 0;
    // The completion isn't called if the caller is gone.
    virtual void GetDisplayName(Component* caller, const NameCompletion& completion) const = 0;
};

// A product of the store or of an encounter.
struct StoreProduct : IStoreProduct {
    std::string id;
    std::string displayPrice; // the price as text; only used for currencies other than gems and gold
    std::string itemClass;
    std::string productId; // a name with dots, such as "zb2.levelPlay.reward"
    std::string displayName;
    std::optional<bool> isConsumable; // whether it can be bought repeatedly
    std::optional<int32_t> quantity;  // the amount of the item class that one purchase gives
    int32_t price = 0;
    CurrencyType currencyType = CurrencyType::Free;
    std::optional<int32_t> remainingSupply;
    std::string expiresAt; // ISO 8601

    // Whether the product is an amount of something, such as gems, and not a single item.
    bool IsQuantifiable() const;
    // Returns "Gems", "Hints" or "Gold", for example.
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

    // Compares the products, but not their remaining supply or expiry date.
    friend bool operator==(const StoreProduct& a, const StoreProduct& b);
    int32_t GetHashCode() const;
};

// A product as it is listed in the market.
struct StoreProductWithClassProduct : StoreProduct {
    // A product that stands for all products of this class. The player can pay its price instead of the listed
    // product's price. The purchase then names both products (see Purchase).
    std::shared_ptr<StoreProduct> itemClassProduct;
};

template<> Record<StoreProduct> Describe();
template<> Record<StoreProductWithClassProduct> Describe();

} // namespace warren
