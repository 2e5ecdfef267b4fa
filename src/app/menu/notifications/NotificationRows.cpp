/*
 * Turns a backend response into the flat list of rows, without touching the user interface. Of()
 * appends group after group, so the order of its statements is the order on the page. AppendDays()
 * comes last and sorts the news and the listed notifications into days, each led by a Day row.
 */
#include "app/menu/notifications/NotificationRows.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>

namespace warren::NotificationRow {

namespace {

using enum NotificationType;

// Notifications of other types get no row of their own under a day. Of() looks for
// UnpassableLevelsUnpublished separately.
constexpr std::array Listed = {NewFollowers, NewLevels, NewTips, ItemSaleExpired, FollowingItemOnSale};

std::string DayOf(const std::string& time) {
    // "2024-03-05T10:00:00Z" gives "2024-03-05". A shorter text is returned whole.
    constexpr size_t DateLength = 10;
    return time.substr(0, DateLength);
}

void AppendDays(const GetNotificationsPageContentResponse& response, std::vector<Any>& rows) {
    // Dates written as year, month and day sort as text in order of time, and std::greater turns
    // that order around. Within a day the news comes first, then the notifications as the response
    // lists them.
    std::map<std::string, std::vector<Any>, std::greater<>> days;
    if (!response.latestNewsUpdateCreatedAt.empty())
        days[DayOf(response.latestNewsUpdateCreatedAt)].emplace_back(News{});
    for (const Notification& notification : response.notifications) {
        if (std::ranges::count(Listed, notification.type))
            days[DayOf(notification.createdAt)].emplace_back(notification);
    }
    for (const auto& [date, ofDay] : days) {
        rows.emplace_back(Day{date});
        rows.insert(rows.end(), ofDay.begin(), ofDay.end());
    }
}

} // namespace

std::vector<Any> Of(const GetNotificationsPageContentResponse& response, const Offers& offers) {
    std::vector<Any> rows;
    const auto append = [&rows](const auto& all) { rows.insert(rows.end(), all.begin(), all.end()); };
    if (offers.canSignUp)
        rows.emplace_back(SignUp{});
    append(response.claimableBuilderTipItems);
    append(response.claimableSalesItems);
    append(response.claimableRaffleItems);
    append(response.claimableLevelUpItems);
    append(response.claimablePackPresents);
    append(response.miscellaneousItems);
    if (response.availableDiscordVerificationProduct && offers.hasCommunity)
        rows.emplace_back(VerifyAccount{*response.availableDiscordVerificationProduct});
    if (response.availableGemsAdProduct && offers.hasAdReady)
        rows.emplace_back(GemsForAd{*response.availableGemsAdProduct});
    // Gives one row, however many such notifications there are.
    if (std::ranges::count(response.notifications, UnpassableLevelsUnpublished, &Notification::type))
        rows.emplace_back(UnpassableLevels{});
    if (response.rabbitRaffle)
        rows.emplace_back(*response.rabbitRaffle);
    AppendDays(response, rows);
    if (rows.empty())
        rows.emplace_back(Nothing{});
    return rows;
}

} // namespace warren::NotificationRow
