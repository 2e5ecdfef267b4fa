#pragma once

#include "backend/social/LocalNotificationsManager.h"
#include "ui/Child.h"
#include "ui/Element.h"
#include "ui/GraphicExtensions.h"

namespace warren {

// Shows the child "reward_waits" of a button while a quest has an unclaimed reward. Pulsates when it appears, so that
// the player notices it.
class RewardWaitsBadge final : public Component {
public:
    void OnCreate() override { _badge = &Child<Element>(*this, "reward_waits").Owner(); }
    void Update() override {
        const bool isDue =
            LocalNotificationsManager::ShouldEnableNotificationBadge(LocalNotificationType::QuestComplete);
        if (isDue == _badge->IsActive())
            return;
        _badge->SetActive(isDue);
        if (isDue)
            StartRoutine(GraphicExtensions::Pulsate(_badge, 1.5f, 0.15f, 0.3f));
    }

private:
    SceneObject* _badge = nullptr;
};

} // namespace warren
