#pragma once

#include "backend/records/User.h"
#include "engine/Routine.h"
#include "ui/Button.h"
#include "ui/InputListener.h"
#include "ui/panels/DisplayPanel.h"

namespace warren {

// Shows which player has built the level, with the builder's rabbit and a button to follow. While the banner is hidden,
// the rabbit peeks in from the edge of the screen.
class BuilderBanner final : public DisplayPanel, public InputListener {
public:
    Event<> onUsernamePressed;
    Event<> onRabbitPressed; // raised by the rabbit on the banner, and by the one at the edge of the screen
    Event<> onSwiped;

    void PeekInto(SceneObject& hud);
    void Configure(const ZiduzezoUser& builder);
    // Opens the builder's profile in the menu.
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
