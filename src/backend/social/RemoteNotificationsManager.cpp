/*
 * Keeps a local list of notification badges in step with the backend and with what the player has
 * seen. Login and logout both lead to GetBadges, which fetches the list or clears it. Whatever
 * changes the list then raises `onBadgesUpdated`, so listeners needn't poll. The queries only read
 * the local list and never cause a request.
 */
#include "backend/social/RemoteNotificationsManager.h"

#include "backend/accounts/RemoteUserManager.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

namespace {

// The types that light up the badge of the notifications page. Acknowledging the page removes the
// same types, so an entry added here affects both.
constexpr std::array PageTypes = {
    NotificationType::NewLevels,       NotificationType::NewFollowers,
    NotificationType::NewTips,         NotificationType::ItemSold,
    NotificationType::ItemSaleExpired, NotificationType::FollowingItemOnSale,
    NotificationType::PlayerBeatScore, NotificationType::LeaderboardRewardEarned,
    NotificationType::NewsUpdate,      NotificationType::UnpassableLevelsUnpublished,
    NotificationType::RafflePrize,
};

// Returns false for types that only a newer backend sends.
bool IsKnown(NotificationType type) {
    const auto number = static_cast<int32_t>(type);
    // The upper bound is the last type known here; a type added after RafflePrize is dropped until
    // the bound is moved. The number 13 is refused separately, as the range check alone wouldn't
    // exclude it.
    return number >= 0 && number <= static_cast<int32_t>(NotificationType::RafflePrize) && number != 13;
}

} // namespace

void RemoteNotificationsManager::OnCreate() {
    RemoteObjectManagerAsync::OnCreate();
    _loginSubscription = RemoteUserManager::OnLogin().Add([this](const User&) { GetBadges(); });
    _logoutSubscription = RemoteUserManager::OnLogout().Add([this](const User&) { GetBadges(); });
}

// Without a login, the badges are cleared at once and no request is made. The result of the fetch
// can be dropped, because listeners learn about new badges from the event.
void RemoteNotificationsManager::GetBadges() {
    if (User::IsLoggedIn())
        (void)FetchBadges();
    else
        SetBadges({});
}

Task<bool> RemoteNotificationsManager::FetchBadges() {
    // Copied before the coroutine suspends, since the current user can be a different one when it
    // resumes.
    const std::string userId = User::Current().id;
    RequestResult<std::vector<NotificationType>> result =
        co_await SendRequestAsync<std::vector<NotificationType>>(GETRequest("/notifications/badges"), nullptr);
    // Ignores a response that arrives after another player has logged in.
    if (!result.success || userId != User::Current().id)
        co_return false;
    std::vector<NotificationType> badges = std::move(result.success->responseObject);
    std::erase_if(badges, [](NotificationType type) { return !IsKnown(type); });
    SetBadges(std::move(badges));
    co_return true;
}

// Raises the event even if the new list equals the old one.
void RemoteNotificationsManager::SetBadges(std::vector<NotificationType> badges) {
    _notificationBadges = std::move(badges);
    onBadgesUpdated.Raise(!_notificationBadges.empty());
}

Task<RequestResult<GetNotificationsPageContentResponse>> RemoteNotificationsManager::GetNotificationsPageContent(
    Component* requester, GenericCompletion<GetNotificationsPageContentResponse> completion) {
    return SendRequestAsync<GetNotificationsPageContentResponse>(GETRequest("/notifications/pageContent"), requester,
                                                                 std::move(completion));
}

bool RemoteNotificationsManager::ShouldEnableNotificationBadge(NotificationType type) const {
    return std::find(_notificationBadges.begin(), _notificationBadges.end(), type) != _notificationBadges.end();
}

bool RemoteNotificationsManager::ShouldEnableNotificationsPageBadge() const {
    return std::any_of(PageTypes.begin(), PageTypes.end(),
                       [this](NotificationType type) { return ShouldEnableNotificationBadge(type); });
}

// Changes the local list only. No request is sent here, so the next successful fetch replaces the
// list with what the backend returns.
void RemoteNotificationsManager::AcknowledgeNotificationType(NotificationType type) {
    std::erase(_notificationBadges, type);
    onBadgesUpdated.Raise(!_notificationBadges.empty());
}

void RemoteNotificationsManager::AcknowledgeNotificationPage() {
    for (const NotificationType type : PageTypes)
        std::erase(_notificationBadges, type);
    // Raised once after all removals, not per type. The argument is still true if a badge remains
    // whose type isn't in `PageTypes`.
    onBadgesUpdated.Raise(!_notificationBadges.empty());
}

} // namespace warren
