#include "server/Raffles.h"

#include "backend/records/Notification.h"
#include "core/DateTimeExtensions.h"
#include "server/Content.h"
#include "server/Items.h"
#include "server/Notifications.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <random>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace warren::Raffles {

namespace {

struct KnownRaffle {
    std::string id; // id of the raffle in the table `raffleTickets`
    Raffle raffle;
};

// The end of a month: "2027-01-01T00:00:00Z" for "2026-12".
std::string EndOf(const std::string& month) {
    int year = 0;
    int number = 0;
    std::sscanf(month.c_str(), "%d-%d", &year, &number);
    char end[32];
    std::snprintf(end, sizeof end, "%04d-%02d-01T00:00:00Z", number == 12 ? year + 1 : year, number % 12 + 1);
    return end;
}

// If the raffle has no prizes of its own, takes the items of the raffle pool. Returns false if there is nothing to win;
// then the raffle isn't held.
bool FindPrizes(const Call& call, Raffle& raffle) {
    if (raffle.prizes.empty()) {
        for (const Item& item : Items::InPool(call, ItemPool::Raffle))
            raffle.prizes.push_back({InventoryItem(item)});
    }
    return !raffle.prizes.empty();
}

// All raffles that run or still have tickets. A raffle without an end is held anew each month. It is listed once for
// the current month, and once for each earlier month whose tickets haven't been drawn yet.
std::vector<KnownRaffle> KnownRaffles(const Call& call) {
    constexpr size_t LengthOfMonth = 7;
    std::vector<KnownRaffle> raffles;
    for (auto& [id, raffle] : Content::All<Raffle>(call.data, ContentKind::Raffle)) {
        if (!raffle.endAt.empty()) {
            raffles.push_back({id, raffle});
            continue;
        }
        std::set<std::string> months = {DateTimeHelper::NowISO8601String().substr(0, LengthOfMonth)};
        // Finds the next raffle in the table's index, without reading each ticket.
        const auto nextAfter = [&](const std::string& held) {
            Rows next = call.data.Select("SELECT min(raffle) FROM raffleTickets WHERE raffle > ?", held);
            return next.Next() ? next.Text(0) : std::string();
        };
        const std::string begin = id + ".";
        for (std::string held = nextAfter(begin); held.starts_with(begin); held = nextAfter(held))
            months.insert(held.substr(begin.size()));
        for (const std::string& month : months) {
            KnownRaffle& held = raffles.emplace_back(KnownRaffle{id + "." + month, raffle});
            held.raffle.endAt = EndOf(month);
        }
    }
    return raffles;
}

std::optional<KnownRaffle> Running(const Call& call) {
    const std::string now = DateTimeHelper::NowISO8601String();
    for (KnownRaffle& known : KnownRaffles(call)) {
        if (known.raffle.endAt > now && FindPrizes(call, known.raffle))
            return std::move(known);
    }
    return {};
}

// Returns the number of the caller's tickets, and that of all other players together, because there may be very many
// players.
std::vector<Raffle::UserEntry> Entries(const Call& call, const std::string& raffleId) {
    std::vector<Raffle::UserEntry> entries;
    Rows rows = call.data.Select("SELECT iif(user = ?, user, NULL) AS who, sum(tickets) FROM raffleTickets "
                                 "WHERE raffle = ? GROUP BY who",
                                 call.userId, raffleId);
    while (rows.Next())
        entries.push_back({rows.Text(0), static_cast<int32_t>(rows.Integer(1))});
    return entries;
}

struct Entrant {
    std::string user;
    double tickets = 0;
    int prizes = 0;
};

std::vector<Entrant> Entrants(const Call& call, const std::string& raffleId) {
    std::vector<Entrant> entrants;
    Rows rows = call.data.Select("SELECT user, tickets FROM raffleTickets WHERE raffle = ?", raffleId);
    while (rows.Next())
        entrants.push_back({rows.Text(0), static_cast<double>(rows.Integer(1))});
    return entrants;
}

// Only draws among the players with the fewest prizes, so that no player wins twice while others have won nothing.
std::string DrawWinner(std::vector<Entrant>& entrants) {
    const int fewest = std::ranges::min(entrants, {}, &Entrant::prizes).prizes;
    std::vector<double> chances;
    for (const Entrant& entrant : entrants)
        chances.push_back(entrant.prizes == fewest ? entrant.tickets : 0);
    std::random_device chance;
    Entrant& winner = entrants[std::discrete_distribution<size_t>(chances.begin(), chances.end())(chance)];
    ++winner.prizes;
    return winner.user;
}

void Award(const Call& call, const std::string& winner, const Item& item) {
    SalesItem prize;
    static_cast<InventoryItem&>(prize) = Items::Make(call, item);
    prize.user = winner;
    prize.claimableUses = 1;
    prize.itemInfo = prize.GetItemInfo();
    call.data.Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", prize.id, winner, ToJson(prize));

    Notification notification;
    notification.type = NotificationType::RafflePrize;
    notification.clientData.itemInfo = prize.itemInfo;
    Notifications::Tell(call, winner, notification);
}

} // namespace

std::optional<Raffle> Active(const Call& call) {
    std::optional<KnownRaffle> running = Running(call);
    if (!running)
        return {};
    running->raffle.userEntries = Entries(call, running->id);
    return running->raffle;
}

int32_t GiveTicket(const Call& call) {
    const std::optional<KnownRaffle> running = Running(call);
    if (!running)
        return 0;
    return call.data.Run("INSERT INTO raffleTickets (raffle, user, tickets) VALUES (?, ?, 1) "
                         "ON CONFLICT DO UPDATE SET tickets = tickets + 1",
                         running->id, call.userId);
}

// Deletes the tickets in the same transaction, so that each raffle is drawn once.
void DrawEnded(const Call& call) {
    const std::string now = DateTimeHelper::NowISO8601String();
    for (auto& [id, raffle] : KnownRaffles(call)) {
        if (raffle.endAt > now)
            continue;
        std::vector<Entrant> entrants = Entrants(call, id);
        if (entrants.empty() || !FindPrizes(call, raffle))
            continue;
        call.data.Run("DELETE FROM raffleTickets WHERE raffle = ?", id);
        for (const Raffle::Prize& prize : raffle.prizes) {
            const ItemInfo info = prize.inventoryItem.GetItemInfo();
            for (const auto& [itemId, item] : Content::All<Item>(call.data, ContentKind::Item)) {
                if (item.itemClass == info.itemClass && item.skinName == info.skinName &&
                    Items::RemainingSupply(call.data, item) != 0)
                    Award(call, DrawWinner(entrants), item);
            }
        }
    }
}

} // namespace warren::Raffles
