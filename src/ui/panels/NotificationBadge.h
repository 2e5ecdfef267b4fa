#pragma once

#include "engine/Component.h"

namespace warren {

// Marks a button that leads to something new. Highlights its key badge if that is visible and allowed by `useKeyBadge`;
// otherwise shows its child "badge".
class NotificationBadge final : public Component {
public:
    bool useKeyBadge = false;

    static const Record<NotificationBadge>& Settings();

    void SetBadgeEnabled(bool isEnabled) const;
};

} // namespace warren
