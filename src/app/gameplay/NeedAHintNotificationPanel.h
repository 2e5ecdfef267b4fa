#pragma once

#include "ui/panels/DisplayPanel.h"

namespace warren {

class Button;
class PlayAids;
class ZBPGameplayScene;

// Offers a hint after many attempts at a level. Made from the template "need_a_hint".
class NeedAHintNotificationPanel final : public DisplayPanel {
public:
    // Call this after the scene has loaded its level. `hintButton` is the one in the nav bar.
    void Watch(ZBPGameplayScene& scene, PlayAids& aids, Button& hintButton);

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }

private:
    bool ShouldDisplayHintNotification() const;
    void StandBelowButtons();
    float LowestAbove() const;
    void OnLevelBegins();
    void OnHintNotificationTextPressed();
    void OnHintNotificationCancelPressed();

    ZBPGameplayScene* _scene = nullptr;
    PlayAids* _aids = nullptr;
    Button* _hintButton = nullptr;
    bool _isIgnored = false; // the player has already accepted or refused the offer in this level
    std::vector<Subscription> _subscriptions;
    RoutineHandle _flashing;
};

} // namespace warren
