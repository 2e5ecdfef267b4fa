/*
 * Implements a store product's display texts, comparison and description. Equality and GetHashCode
 * read the same eight members, so change both together.
 */
#include "backend/records/StoreProduct.h"

#include "backend/PlayersLanguage.h"
#include "backend/records/Item.h"
#include "backend/records/MemberHash.h"
#include "backend/records/PriceExtensions.h"
#include "core/IntExtensions.h"
#include "core/StringExtensions.h"
#include "engine/Record.h"

#include <tuple>
#include <typeinfo>

namespace warren {

bool StoreProduct::IsQuantifiable() const {
    return !ItemClass::IsItemItemClass(itemClass);
}

// Only gold is left without an "s", so a class with an irregular plural would need a case of its
// own.
std::string StoreProduct::ItemClassWithPlural() const {
    return StringExtensions::ToUpperFirstLetter(itemClass) + (itemClass == ItemClass::Gold ? "" : "s");
}

// Gems and gold are formatted from the number in `price`. For other currencies `displayPrice` is
// returned as it is, even if it is empty.
std::string StoreProduct::FormattedDisplayPrice() const {
    return CurrencyTypeExtensions::IsSoftCurrency(currencyType) ? IntExtensions::ToLocaleString(price) : displayPrice;
}

// Calls the completion before returning, so there is no need to check whether the caller still
// exists.
void StoreProduct::GetDisplayName(Component*, const NameCompletion& completion) const {
    completion(InPlayersLanguage(displayName));
}

// An unset `isConsumable` equals false and an unset `quantity` equals 0. The typeid check keeps a
// StoreProduct from equalling a StoreProductWithClassProduct with the same values.
bool operator==(const StoreProduct& a, const StoreProduct& b) {
    const auto offer = [](const StoreProduct& product) {
        // The views refer to the products' own strings, which outlive the comparison, so no text
        // is copied.
        return std::tuple(std::string_view(product.id), std::string_view(product.itemClass),
                          std::string_view(product.productId), std::string_view(product.displayName),
                          product.isConsumable.value_or(false), product.quantity.value_or(0), product.price,
                          product.currencyType);
    };
    return typeid(a) == typeid(b) && offer(a) == offer(b);
}

// Uses the same defaults as operator==, since an unset quantity and a quantity of 0 are equal and
// must hash alike.
int32_t StoreProduct::GetHashCode() const {
    return MemberHash()
        .Add(id)
        .Add(itemClass)
        .Add(productId)
        .Add(displayName)
        .Add(isConsumable.value_or(false) ? 1 : 0)
        .Add(quantity.value_or(0))
        .Add(price)
        .Add(static_cast<int32_t>(currencyType))
        .Value();
}

template<> Record<StoreProduct> Describe() {
    return {
        {"id", &StoreProduct::id},
        {"displayPrice", &StoreProduct::displayPrice},
        {"itemClass", &StoreProduct::itemClass, Field::Updatable},
        {"productId", &StoreProduct::productId, Field::Updatable},
        {"displayName", &StoreProduct::displayName, Field::Updatable},
        {"isConsumable", &StoreProduct::isConsumable, Field::Updatable},
        {"quantity", &StoreProduct::quantity, Field::Updatable},
        {"price", &StoreProduct::price, Field::Updatable},
        {"currencyType", &StoreProduct::currencyType, Field::Updatable},
        {"remainingSupply", &StoreProduct::remainingSupply},
        {"expiresAt", &StoreProduct::expiresAt},
    };
}

// `itemClassProduct` is described here but not compared by operator==, so two market products that
// differ only in it are equal.
template<> Record<StoreProductWithClassProduct> Describe() {
    return {
        RecordOf<StoreProduct>(),
        {"itemClassProduct", &StoreProductWithClassProduct::itemClassProduct},
    };
}

} // namespace warren
