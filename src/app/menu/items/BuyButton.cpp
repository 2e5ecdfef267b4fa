/*
 * Sets up the text, icon, colours and pressability of a buy button from a product's price. The
 * colours depend on IsWithinReach, which compares the price with the gold or gems in the current
 * user data. Nothing here listens for changes, so callers have to configure or paint the button
 * again when the balance changes.
 */
#include "app/menu/items/BuyButton.h"

#include "backend/records/PriceExtensions.h"
#include "backend/records/StoreProduct.h"
#include "backend/records/UserData.h"
#include "core/IntExtensions.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"

namespace warren {

namespace {

// Treats any currency but gold as gems, so IsWithinReach checks for a soft currency before it
// calls this.
int64_t SavedOf(CurrencyType currency) {
    const Inventory& inventory = UserData::Current().inventory;
    return currency == CurrencyType::Gold ? inventory.gold : inventory.gem;
}

void ShowPrice(const Button& button, const IStoreProduct& product) {
    Child<Label>(button, "price").SetText(product.FormattedDisplayPrice());
    Child<Picture>(button, "currency").SetSprite(CurrencyTypeExtensions::ToSprite(product.AskingPrice().currencyType));
}

} // namespace

bool BuyButton::IsWithinReach(const Price& price) {
    // Prices in other currencies count as within reach, as no balance is known here. With 500 gold
    // saved, a price of 500 gold is within reach and 501 is not.
    return !CurrencyTypeExtensions::IsSoftCurrency(price.currencyType) || SavedOf(price.currencyType) >= price.amount;
}

void BuyButton::TellWhatIsMissing(const IStoreProduct& product) {
    const Price price = product.AskingPrice();
    // Meant for prices out of reach: with 120 saved and a price of 300, the message names 180. An
    // affordable price would give zero or less.
    const std::string missing = IntExtensions::ToLocaleString(price.amount - SavedOf(price.currencyType));
    Toast::DisplayError("Store/CANT_AFFORD",
                        {.name = "AMOUNT",
                         .value = CurrencyTypeExtensions::AppendCurrencySprite(missing, price.currencyType),
                         .isRich = true});
}

Color BuyButton::InkOf(const Price& price, const ColorPalette& colors) {
    return IsWithinReach(price) ? colors.darkTextColor : colors.errorColor;
}

void BuyButton::Paint(Button& button, const Price& price, std::string_view color) {
    ButtonExtensions::MakeButton(button, IsWithinReach(price) ? color : ButtonColor::Butter,
                                 InkOf(price, MediaOf(button).palette));
}

void BuyButton::Configure(Button& button, const IStoreProduct& product, bool isPurchased) {
    const Color ink = MediaOf(button).palette.darkTextColor;
    const bool isFree = product.AskingPrice().IsFree();
    auto& icon = Child<Picture>(button, "currency");
    // The currency icon doubles as the check mark, so it is hidden only for a free product that
    // isn't purchased yet.
    icon.Owner().SetActive(isPurchased || !isFree);
    icon.SetColor(isPurchased ? ink : White);
    // A price out of reach changes the colours but leaves the button pressable.
    button.SetInteractable(!isPurchased);
    if (isPurchased) {
        Child<Label>(button, "price").SetText("");
        icon.SetSprite("ui/icons/check");
        ButtonExtensions::MakeButterButton(button, ink);
        return;
    }
    if (isFree)
        Child<Label>(button, "price").SetTerm("FREE");
    else
        ShowPrice(button, product);
    Paint(button, product.AskingPrice());
}

// Skips Paint, so the look doesn't depend on whether the seller could afford their own offer.
void BuyButton::ConfigureOwn(Button& button, const IStoreProduct& product) {
    ShowPrice(button, product);
    button.SetInteractable(false);
}

} // namespace warren
