/*
 * Fills one row of the list, which is used again for other entries as the player scrolls. Begin()
 * puts the row back to a plain text, and the other functions then switch on single parts or fill
 * placeholders in that text. Item names and countdowns outlast the call that starts them, so both
 * are tied to the latest Begin(): names by a request number, the countdown by a handle that is
 * stopped.
 */
#include "app/menu/notifications/NotificationCell.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/menu/UserExtensions.h"
#include "backend/records/PriceExtensions.h"
#include "core/DateTimeExtensions.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <utility>

namespace warren {

void NotificationCell::OnCreate() {
    _text = &Child<Label>(*this, "Text");
    _button = &Child<Button>(*this, "Button");
}

void NotificationCell::Begin(std::string_view term, std::function<void()> onPressed) {
    // Makes a name that is still on its way for the former entry fail the check in SetItemName().
    ++_request;
    _countDown.Stop();
    _text->SetTerm(term);
    Button& row = *GetComponent<Button>();
    row.onClick.Clear();
    // Without a callback the row is disabled, so it does not react to a press.
    row.SetEnabled(onPressed != nullptr);
    if (onPressed)
        row.onClick.AddForever(std::move(onPressed));
    for (const char* part : {"figure", "Icon", "price", "marks", "Button"})
        Child<Element>(*this, part).Owner().SetActive(false);
}

void NotificationCell::ShowItem(const ItemInfo& item) const {
    Child<Element>(*this, "figure").Owner().SetActive(true);
    ItemSkeletonGraphic::In(*this, "figure").Configure(item);
}

void NotificationCell::ShowIcon(const Sprite* sprite) const {
    auto& icon = Child<Picture>(*this, "Icon");
    icon.Owner().SetActive(true);
    icon.SetSprite(sprite);
}

void NotificationCell::ShowIcon(std::string_view folderAndName) const {
    ShowIcon(FindSprite(*this, folderAndName));
}

void NotificationCell::ShowPrice(const Price& price) const {
    auto& text = Child<Label>(*this, "price");
    text.Owner().SetActive(true);
    text.SetRichText(PriceExtensions::ToRichTextFormattedPriceString(price.amount, price.currencyType,
                                                                     MediaOf(*this).palette.darkTextColor));
}

void NotificationCell::ShowGoldFound(int32_t count) const {
    constexpr Color Missing = {0.3f, 0.3f, 0.4f, 0.3f};
    Child<Element>(*this, "marks").Owner().SetActive(true);
    // Each mark compares the count and then lowers it. For 2, the marks see 2, 1 and 0, so two are
    // white and the third is dim. A count above 3 looks like 3.
    for (const char* mark : {"first", "second", "third"})
        Child<Element>(*this, mark).tint = count-- > 0 ? White : Missing;
}

void NotificationCell::ShowButton(std::string_view term, std::function<void()> onPressed) const {
    _button->Owner().SetActive(true);
    // The cell may come from a row whose button was disabled, such as that of a followed player.
    _button->SetInteractable(true);
    Child<Label>(*_button, "text").SetTerm(term);
    _button->onClick.Clear();
    _button->onClick.AddForever(std::move(onPressed));
}

void NotificationCell::SetUser(const ZiduzezoUser& user) const {
    UserExtensions::SetUsernameParam(*_text, user);
}

void NotificationCell::SetItemName(const ItemInfo& item) {
    // Hides the placeholder until the name arrives.
    _text->SetParam("RABBIT_NAME", "");
    ItemExtensions::GetFormattedName(item, *this, false, [this, request = _request](const std::string& name) {
        if (request == _request)
            _text->SetRichParam("RABBIT_NAME", name);
    });
}

void NotificationCell::SetEnd(const std::string& time) {
    _countDown = StartRoutine(CountDown(time));
}

Routine NotificationCell::CountDown(std::string end) {
    // A time that can't be read falls back to a default DateTime.
    const DateTime until = DateTimeExtensions::FromISO8601String(end).value_or(DateTime());
    // Has no end of its own, not even when the time is reached. Begin() stops it through the
    // handle.
    while (true) {
        _text->SetParam("TIME", DateTimeExtensions::ToHHMMSSStringUntil(std::chrono::system_clock::now(), until));
        co_await RealSeconds(1);
    }
}

} // namespace warren
