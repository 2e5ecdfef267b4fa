/*
 * Takes a gift code from a text field, redeems it at the backend and shows the result. Confirming
 * the field and pressing the button lead to the same handler, which trims the text, checks its
 * length and starts the routine that sends it.
 */
#include "app/menu/settings/RedeemGiftCell.h"

#include "backend/PlayersLanguage.h"
#include "backend/items/RemoteGiftCodeManager.h"
#include "core/StringExtensions.h"
#include "engine/Utf16.h"
#include "engine/text/Terms.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/TextField.h"
#include "ui/panels/ActivityView.h"

namespace warren {

void RedeemGiftCell::OnCreate() {
    _entry = &Child<TextField>(*this, "Entry");
    _entry->onConfirm.AddForever([this] { OnActionButtonPressed(); });
    Child<Button>(*this, "Button").onClick.AddForever([this] { OnActionButtonPressed(); });
}

// Nothing in the row depends on its data. The handlers are added in OnCreate, so configuring the
// row again doesn't add them twice.
void RedeemGiftCell::Configure(const SettingsCellData&) {}

void RedeemGiftCell::OnActionButtonPressed() {
    const std::string token = StringExtensions::Trim(_entry->Text());
    if (token.empty())
        return;
    // Counts UTF-16 units and not bytes: an "é" takes two bytes in UTF-8 but counts as one here.
    if (ToUtf16(token).size() == CodeLength)
        StartRoutine(Redeem(token));
    else
        Toast::DisplayFailure(RequestFailureInfo(MediaOf(*this).terms.Get("Store/INVALID_GIFT_CODE")));
}

// Blocks the page until the response arrives, so that the player sees the result. The code stays in the row until it
// has worked.
Routine RedeemGiftCell::Redeem(std::string token) {
    // Lives until the routine ends, on each of its paths.
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto redeemed = co_await AppOf(*this).Client<RemoteGiftCodeManager>().Redeem(token, this);
    if (redeemed.failure)
        Toast::DisplayFailure(*redeemed.failure);
    // Separate from the check for a failure, so that `success` is read below only if it's set.
    if (!redeemed.success)
        co_return;
    Toast::DisplaySuccess("Store/ITEM_CLAIMED_FORMAT",
                          {"0", InPlayersLanguage(redeemed.success->responseObject.itemDescription)});
    _entry->SetText("");
}

} // namespace warren
