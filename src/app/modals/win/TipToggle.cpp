#include "app/modals/win/TipToggle.h"

#include "app/menu/items/BuyButton.h"
#include "backend/records/PriceExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/Toggle.h"

#include <string>

namespace warren {

void TipToggle::Configure(Price tip) {
    price = tip;
    auto& amount = Child<Label>(*this, "price");
    amount.SetText(std::to_string(tip.amount));
    amount.SetColor(BuyButton::InkOf(tip, MediaOf(*this).palette));
    Child<Picture>(*this, "currency").SetSprite(CurrencyTypeExtensions::ToSprite(tip.currencyType));
}

void TipToggle::SetAvailable(bool isAvailable) {
    constexpr float Faded = 0.4f;
    GetComponent<Toggle>()->SetInteractable(isAvailable);
    GetComponent<Element>()->tint.a = isAvailable ? 1 : Faded;
}

} // namespace warren
