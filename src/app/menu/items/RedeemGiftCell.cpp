/*
 * Checks a gift code by its length alone and passes it to one of two callbacks, both of which the
 * owner has to set before the button is pressed.
 */
#include "app/menu/items/RedeemGiftCell.h"

#include "engine/Utf16.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/TextField.h"

namespace warren {

void RedeemGiftCell::OnCreate() {
    _entry = &Child<TextField>(*this, "Entry");
    Child<Button>(*this, "Button").onClick.AddForever([this] { OnActionButtonPressed(); });
}

void RedeemGiftCell::OnActionButtonPressed() {
    const std::string token = _entry->Text();
    if (token.empty())
        return;
    // Counts UTF-16 units, not the bytes of the string.
    if (ToUtf16(token).size() == CodeLength)
        onGiftCodeEntered(*this, token);
    else
        onGiftCodeInvalid(*this, "Store/INVALID_GIFT_CODE");
}

} // namespace warren
