/*
 * Shows one tip and keeps its colour up to date. Configure stores the price, so that OnStart's
 * listener can apply it again when the inventory changes, and WinLevelModal reads the chosen
 * amount from it.
 */
#include "app/modals/win/TipToggle.h"

#include "app/menu/items/BuyButton.h"
#include "backend/records/PriceExtensions.h"
#include "backend/records/UserData.h"
#include "engine/ListenWhileAlive.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <string>

namespace warren {

void TipToggle::OnStart() {
    _earned = ListenWhileAlive(*this, UserData::OnInventoryUpdated(), [this](const UserData&) { Configure(price); });
}

void TipToggle::Configure(Price tip) {
    price = tip;
    auto& amount = Child<Label>(*this, "price");
    amount.SetText(std::to_string(tip.amount));
    amount.SetColor(BuyButton::InkOf(tip, MediaOf(*this).palette));
    Child<Picture>(*this, "currency").SetSprite(CurrencyTypeExtensions::ToSprite(tip.currencyType));
}

} // namespace warren
