#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Notification.h"
#include "engine/Event.h"

#include <optional>
#include <vector>

namespace warren {

// Which kinds of notifications have a badge because something of them is unseen. Asks after each login.
class RemoteNotificationsManager : public RemoteObjectManagerAsync {
public:
    // Empty before the first answer and while nobody is logged in.
    const std::vector<NotificationType>& NotificationBadges() const { return _notificationBadges; }

    // Told with whether anything has a badge, for that of the menu's button.
    Event<bool> onBadgesUpdated;

    void OnCreate() override;

    // A failure leaves the badges as they are.
    void GetBadges();
    Task<RequestResult<GetNotificationsPageContentResponse>>
    GetNotificationsPageContent(Component* requester,
                                GenericCompletion<GetNotificationsPageContentResponse> completion = {});

    bool ShouldEnableNotificationBadge(NotificationType type) const;
    bool ShouldEnableNotificationsPageBadge() const;

    // The player has seen them.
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
