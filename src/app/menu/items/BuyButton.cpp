#include "app/menu/items/BuyButton.h"

#include "backend/records/PriceExtensions.h"
#include "backend/records/StoreProduct.h"
#include "backend/records/UserData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <string>

namespace warren {

namespace {

int64_t SavedOf(CurrencyType currency) {
    const Inventory& inventory = UserData::Current().inventory;
    return currency == CurrencyType::Gold ? inventory.gold : inventory.gem;
}

std::string PriceText(const IStoreProduct& product) {
    const std::string price = product.FormattedDisplayPrice();
    return BuyButton::IsWithinReach(product)
               ? price
               : std::to_string(SavedOf(product.AskingPrice().currencyType)) + "/" + price;
}

} // namespace

bool BuyButton::IsWithinReach(const IStoreProduct& product) {
    const Price price = product.AskingPrice();
    return !CurrencyTypeExtensions::IsSoftCurrency(price.currencyType) || SavedOf(price.currencyType) >= price.amount;
}

void BuyButton::Configure(Button& button, const IStoreProduct& product, bool isPurchased) {
    const CurrencyType currency = product.AskingPrice().currencyType;
    Child<Label>(button, "price").SetText(isPurchased ? "" : PriceText(product));
    Picture& picture = Child<Picture>(button, "currency");
    if (isPurchased)
        picture.SetSprite("ui/icons/check");
    else
        picture.SetSprite(currency == CurrencyType::Gold ? "ui/things/gold" : "ui/things/gem");
    button.SetInteractable(!isPurchased);
}

} // namespace warren
