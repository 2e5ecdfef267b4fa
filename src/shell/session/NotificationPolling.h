#pragma once

#include "backend/ServerContext.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "engine/Component.h"

namespace warren {

// Asks for new notifications now and then, while it is switched on.
class NotificationPolling final : public Component {
public:
    RealSeconds notificationCheckInterval = 60; // 0 for never

    void OnEnable() override { _polling = StartRoutine(Poll()); }
    void OnDisable() override { _polling.Stop(); }

private:
    Routine Poll() {
        for (;;) {
            co_await NextFrame();                                           // after all clients have been made
            const bool hasBackend = !ServerContext::Instance().url.empty(); // the player's own takes a moment to start
            if (notificationCheckInterval.seconds <= 0 || !hasBackend)
                continue;
            GetComponent<RemoteNotificationsManager>()->GetBadges();
            co_await notificationCheckInterval;
        }
    }

    RoutineHandle _polling;
};

} // namespace warren
