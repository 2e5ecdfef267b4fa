#pragma once

#include "ui/panels/DisplayPanel.h"

namespace warren {

class Button;
class PlayAids;
class ZBPGameplayScene;

// Offers a hint to whoever has tried a level again and again. Made from the template "need_a_hint".
class NeedAHintNotificationPanel final : public DisplayPanel {
public:
    // Once the scene has its level. The button is the one that gives hints at any time.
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
    bool _isIgnored = false; // the player has reacted to it in this level
    std::vector<Subscription> _subscriptions;
    RoutineHandle _flashing;
};

} // namespace warren
