/*
 * Shows a raffle's prizes as cards, the player's share of the tickets, and a countdown.
 * Configure() stores the raffle and fills in the prizes and tickets once, while a routine started
 * in OnEnable() keeps reading the stored end time.
 */
#include "app/modals/raffle/RabbitRaffleModal.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/records/User.h"
#include "core/DateTimeExtensions.h"
#include "core/IntExtensions.h"
#include "core/TransformExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Layout.h"

#include <algorithm>
#include <array>
#include <cstdio>

namespace warren {

RabbitRaffleModal::Tickets RabbitRaffleModal::Tickets::Of(const Raffle& raffle, const std::string& userId) {
    Tickets tickets;
    bool isFound = false;
    // Every entry adds to the total, but only the user's first entry counts as their own. A user
    // without an entry keeps 0 tickets.
    for (const Raffle::UserEntry& entry : raffle.userEntries) {
        tickets.all += entry.tickets;
        if (!isFound && entry.user == userId) {
            isFound = true;
            tickets.own = entry.tickets;
        }
    }
    return tickets;
}

std::string RabbitRaffleModal::Tickets::ChanceText() const {
    // 1 of 8 tickets gives "12.5%". No chance gives "0%" without a decimal, and a raffle without
    // tickets is treated the same way, which avoids a division by zero.
    const double percent = all > 0 ? 100 * static_cast<double>(own) / static_cast<double>(all) : 0;
    std::array<char, 16> text{};
    std::snprintf(text.data(), text.size(), percent > 0 ? "%.1f%%" : "%.0f%%", percent);
    return text.data();
}

void RabbitRaffleModal::Configure(const Raffle& raffle) {
    _raffle = raffle;
    ShowPrizes();
    ShowTickets();
    onActionButtonPressed.AddForever([this] { Close(); });
}

void RabbitRaffleModal::ShowPrizes() const {
    SceneObject& prizes = Child<Element>(*this, "prizes").Owner();
    // Removes the cards that are already there, so that they don't mix with the new ones.
    TransformExtensions::DestroyChildren(prizes);
    const bool isAlone = _raffle.prizes.size() == 1;
    auto& grid = *prizes.GetComponent<Grid>();
    // Uses no more columns than there are prizes, and at least one. In a grid of 3 columns, 2
    // prizes give 2 columns and 5 prizes leave 3.
    grid.columns = std::clamp(static_cast<int>(_raffle.prizes.size()), 1, grid.columns);
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (const Raffle::Prize& prize : _raffle.prizes) {
        const Element& card =
            *canvas.Make(isAlone ? "large_raffle_prize" : "raffle_prize", &prizes).GetComponent<Element>();
        const ItemInfo item = prize.inventoryItem.GetItemInfo();
        ItemSkeletonGraphic::In(card, "figure").Configure(item, "front");
        auto& name = Child<Label>(card, "name");
        ItemExtensions::GetFormattedName(item, name, false,
                                         [&name](const std::string& richText) { name.SetRichText(richText); });
        auto& stars = Child<Label>(card, "stars");
        // The stars are filled in by the callback, so `stars` must still exist when the rarity
        // arrives.
        RemoteItemManager::GetItemRarity(item.itemClass, item.skinName, &stars, [&stars](Rarity rarity) {
            stars.SetRichText(RarityExtensions::ToSpriteText(rarity));
        });
    }
}

void RabbitRaffleModal::ShowTickets() const {
    const Tickets tickets = Tickets::Of(_raffle, User::Current().id);
    Child<Label>(*this, "own_tickets").SetParam("COUNT", IntExtensions::ToLocaleString(tickets.own));
    Child<Label>(*this, "all_tickets").SetParam("COUNT", IntExtensions::ToLocaleString(tickets.all));
    Child<Label>(*this, "chance").SetParam("PCT", tickets.ChanceText());
}

Routine RabbitRaffleModal::CountDown() {
    auto& text = Child<Label>(*this, "ends_in");
    while (true) {
        const DateTime now = std::chrono::system_clock::now();
        // An end time that can't be parsed is replaced by `now`. Both arguments are then equal,
        // and no time is left.
        text.SetParam("TIME", DateTimeExtensions::ToHHMMSSStringUntil(
                                  now, DateTimeExtensions::FromISO8601String(_raffle.endAt).value_or(now)));
        // The wait comes after the text is set, so the time appears at once and is then renewed
        // every second. The loop has no end of its own, not even when the raffle is over.
        co_await RealSeconds(1);
    }
}

} // namespace warren
