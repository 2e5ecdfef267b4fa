#include "app/menu/items/BuyButton.h"

#include "backend/records/StoreProduct.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"

namespace warren {

void BuyButton::Configure(Button& button, const IStoreProduct& product, bool isPurchased) {
    const CurrencyType currency = product.AskingPrice().currencyType;
    Child<Label>(button, "price").SetText(isPurchased ? "" : product.FormattedDisplayPrice());
    Picture& picture = Child<Picture>(button, "currency");
    if (isPurchased)
        picture.SetSprite("ui/icons/check");
    else
        picture.SetSprite(currency == CurrencyType::Gold ? "ui/things/gold" : "ui/things/gem");
    button.SetInteractable(!isPurchased);
}

} // namespace warren
