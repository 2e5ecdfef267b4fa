/*
 * Chooses between two places for the mark at each call, and doesn't follow later changes of the
 * key badge.
 */
#include "ui/panels/NotificationBadge.h"

#include "engine/Record.h"
#include "ui/Child.h"
#include "ui/keys/KeyBadge.h"

namespace warren {

const Record<NotificationBadge>& NotificationBadge::Settings() {
    static const Record<NotificationBadge> Fields = {Component::Settings(),
                                                     {"useKeyBadge", &NotificationBadge::useKeyBadge}};
    return Fields;
}

void NotificationBadge::SetBadgeEnabled(bool isEnabled) const {
    SceneObject* badge = TransformExtensions::FindRecursive(Owner(), "badge");
    // Without this child, the key badge isn't changed either.
    if (!badge)
        return;
    KeyBadge* keyBadge = useKeyBadge ? KeyBadge::Of(*this) : nullptr;
    const bool isShownByKey = keyBadge && keyBadge->IsActiveAndEnabled();
    if (isShownByKey)
        keyBadge->SetNotificationEnabled(isEnabled);
    // Hidden while the key badge is in use, so that the mark doesn't appear twice.
    badge->SetActive(isEnabled && !isShownByKey);
}

} // namespace warren
