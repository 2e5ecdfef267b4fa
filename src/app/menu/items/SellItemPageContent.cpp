/*
 * Collects a price as a string of digits, from buttons or the keyboard, and passes a copy of the
 * item with that price to the confirmation page. Both kinds of input end in the same handlers, and
 * each change goes through SetDigits(), which keeps the label equal to the string. The currency
 * toggle decides how many digits can be typed. OnCreate() has to run before Configure(), which
 * uses the label and the toggle found there.
 */
#include "app/menu/items/SellItemPageContent.h"

#include "app/items/ItemExtensions.h"
#include "app/items/NonConsumableItemCardToggle.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/items/ConfirmSellItemPageContent.h"
#include "app/menu/items/NumberKeys.h"
#include "backend/records/PriceExtensions.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutPage.h"

#include <utility>

namespace warren {

void SellItemPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _price = &Child<Label>(*this, "price");
    _gold = &Child<Toggle>(*this, "gold");
    _gold->onValueChanged.AddForever([this](bool) { ShowCurrency(); });
    for (int number = 0; number < 10; ++number) {
        Child<Button>(*this, "key_" + std::to_string(number)).onClick.AddForever([this, number] {
            OnNumberPressed(number);
        });
    }
    Child<Button>(*this, "backspace").onClick.AddForever([this] { OnBackspacePressed(); });
    Child<Button>(*this, "preview").onClick.AddForever([this] { OnPreviewSellPressed(); });
    auto& keys = Owner().AddComponent<NumberKeys>();
    keys.onDigit.AddForever([this](int number) { OnNumberPressed(number); });
    keys.onBackspace.AddForever([this] { OnBackspacePressed(); });
    // Gives the label its color and its 0 before anything is typed.
    ShowCurrency();
}

void SellItemPageContent::Configure(const InventoryItem& item, std::function<void()> onLeave) {
    _item = item;
    _onLeave = std::move(onLeave);
    GetPulloutPage()->DisplayBackButton(_onLeave);
    Child<Element>(*this, "card").Owner().AddComponent<NonConsumableItemCardToggle>().Configure(item);
    const Price price = item.AskingPrice();
    // An item without a price starts with no digits.
    if (price.amount <= 0)
        return;
    if (price.currencyType == CurrencyType::Gold)
        _gold->SetIsOn(true);
    SetDigits(std::to_string(price.amount));
}

CurrencyType SellItemPageContent::Currency() const {
    return _gold->IsOn() ? CurrencyType::Gold : CurrencyType::Gems;
}

void SellItemPageContent::SetDigits(const std::string& digits) {
    _digits = digits;
    // The 0 is only displayed and never stored, so pressing 5 on an empty price gives 5, not 05.
    _price->SetText(_digits.empty() ? "0" : _digits);
}

void SellItemPageContent::ShowCurrency() {
    const std::string_view itemClass = CurrencyTypeExtensions::ToItemClass(Currency());
    _price->SetColor(ItemClassExtensions::GetTextColor(itemClass, MediaOf(*this).palette));
    // A switch from gold to gems cuts the price to the shorter limit: 123456 becomes 12345.
    // Switching back doesn't restore the last digit.
    SetDigits(_gold->IsOn() ? _digits : _digits.substr(0, MostGemDigits));
}

void SellItemPageContent::OnNumberPressed(int number) {
    // A digit beyond the limit of the current currency is ignored.
    if (_digits.size() < (_gold->IsOn() ? MostGoldDigits : MostGemDigits))
        SetDigits(_digits + std::to_string(number));
}

void SellItemPageContent::OnBackspacePressed() {
    if (!_digits.empty())
        SetDigits(_digits.substr(0, _digits.size() - 1));
}

void SellItemPageContent::OnPreviewSellPressed() {
    // An empty string is handled apart because std::stoi would throw on it. Typed prices end at
    // 999999, which fits easily.
    const int32_t amount = _digits.empty() ? 0 : std::stoi(_digits);
    // The limit itself is allowed: 10 passes, while 9 shows the message.
    if (amount < LowestPrice) {
        Toast::DisplayError("Errors/PRICE_TOO_LOW", {"AMOUNT", std::to_string(LowestPrice)});
        return;
    }
    InventoryItem listed = _item;
    // Replaces any earlier listing of the copy, so nothing of a former price is left in it.
    listed.universalListing.emplace().origin = ListingOrigin::Web2;
    Web2Price& price = listed.universalListing->web2Price.emplace();
    price.amount = amount;
    price.currencyType = Currency();
    // Copied, because loading the next page destroys this one.
    const std::function<void()> onLeave = _onLeave;
    auto* confirmation = PulloutMenuExtensions::LoadPage<ConfirmSellItemPageContent>(
        *GetPulloutMenu(), ZBPageData::ConfirmSellItemPageData());
    if (confirmation)
        confirmation->Configure(listed, onLeave);
}

} // namespace warren
