#pragma once

#include "backend/social/LocalNotificationsManager.h"
#include "ui/Child.h"
#include "ui/Element.h"

namespace warren {

// Shows the child "reward_waits" of a button that leads to the quests, for as long as one of them has a reward.
class RewardWaitsBadge final : public Component {
public:
    void OnCreate() override { _badge = &Child<Element>(*this, "reward_waits").Owner(); }
    void Update() override {
        _badge->SetActive(
            LocalNotificationsManager::ShouldEnableNotificationBadge(LocalNotificationType::QuestComplete));
    }

private:
    SceneObject* _badge = nullptr;
};

} // namespace warren
