#pragma once

#include "engine/Component.h"

namespace warren {

// Marks a button behind which something new waits: with its child "badge", or with its key badge where one is seen.
class NotificationBadge final : public Component {
public:
    bool useKeyBadge = false;

    static const Record<NotificationBadge>& Settings();

    void SetBadgeEnabled(bool isEnabled) const;
};

} // namespace warren
