#pragma once

#include "backend/ServerContext.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "engine/Component.h"

namespace warren {

// Regularly requests new notifications while it is enabled.
class NotificationPolling final : public Component {
public:
    RealSeconds notificationCheckInterval = 60; // 0: never

    void OnEnable() override { _polling = StartRoutine(Poll()); }
    void OnDisable() override { _polling.Stop(); }

private:
    Routine Poll() {
        for (;;) {
            co_await NextFrame(); // waits until all clients have been created
            // There is no address until the game's own backend has started.
            const bool hasBackend = !ServerContext::Instance().url.empty();
            if (notificationCheckInterval.seconds <= 0 || !hasBackend)
                continue;
            GetComponent<RemoteNotificationsManager>()->GetBadges();
            co_await notificationCheckInterval;
        }
    }

    RoutineHandle _polling;
};

} // namespace warren
