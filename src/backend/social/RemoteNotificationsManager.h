#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Notification.h"
#include "engine/Event.h"

#include <optional>
#include <vector>

namespace warren {

// Manages the badges that mark unread notifications, by type. Fetches them after each login.
class RemoteNotificationsManager : public RemoteObjectManagerAsync {
public:
    // Empty before the first response, and while nobody is logged in.
    const std::vector<NotificationType>& NotificationBadges() const { return _notificationBadges; }

    // Raised when the badges have changed. The argument is false if there are none; otherwise the menu button has a
    // badge, too.
    Event<bool> onBadgesUpdated;

    void OnCreate() override;

    // Fetches the badges. If the request fails, they stay unchanged.
    void GetBadges();
    Task<RequestResult<GetNotificationsPageContentResponse>>
    GetNotificationsPageContent(Component* requester,
                                GenericCompletion<GetNotificationsPageContentResponse> completion = {});

    bool ShouldEnableNotificationBadge(NotificationType type) const;
    bool ShouldEnableNotificationsPageBadge() const;

    // Call these when the player has seen the notifications: they remove the badges.
    void AcknowledgeNotificationType(NotificationType type);
    void AcknowledgeNotificationPage();

private:
    Task<bool> FetchBadges();
    void SetBadges(std::vector<NotificationType> badges);

    std::vector<NotificationType> _notificationBadges;
    Subscription _loginSubscription;
    Subscription _logoutSubscription;
};

} // namespace warren
