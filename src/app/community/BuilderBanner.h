#pragma once

#include "backend/records/User.h"
#include "engine/Routine.h"
#include "ui/Button.h"
#include "ui/InputListener.h"
#include "ui/panels/DisplayPanel.h"

namespace warren {

// Who has built a level: with his rabbit, and a button to follow him. While the banner is away the rabbit peeks in from
// the edge.
class BuilderBanner final : public DisplayPanel, public InputListener {
public:
    Event<> onUsernamePressed;
    Event<> onRabbitPressed; // here or at the edge
    Event<> onSwiped;

    void PeekInto(SceneObject& hud);
    void Configure(const ZiduzezoUser& builder);
    // In the menu.
    void DisplayProfile();

    bool Wants(Gesture gesture) const override { return gesture == Gesture::Drag; }
    void OnBeginDrag(const PointerEvent&) override { onSwiped.Raise(); }

    void OnCreate() override;
    void OnDestroy() override { _followingChanged.End(); }

private:
    void SetPlayerIsFollowing(bool isFollowing);
    Routine ChangeFollowing(bool isFollowing);

    ZiduzezoUser _builder;
    Button* _follow = nullptr;
    Button* _unfollow = nullptr;
    Ref<Button> _peeking;
    Subscription _followingChanged;
};

} // namespace warren
