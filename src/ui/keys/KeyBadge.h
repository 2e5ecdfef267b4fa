#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/PlayerAction.h"

#include <optional>
#include <string_view>

namespace warren {

struct Sprite;

// Shows next to a control which key or controller button triggers it. Uses the template "key_badge"; hidden until it is
// bound to an action.
class KeyBadge final : public Component {
public:
    static constexpr float TextBadgeSize = 20;
    static constexpr float LongTextWidth = 40;
    static constexpr float ImageBadgeSize = 22;

    // Hides all badges, for recordings.
    static inline bool HideKeyBadges = false;

    // The badge on or below the component's object; null if there is none.
    static KeyBadge* Of(const Component& control);

    void BindToPlayerAction(const PlayerAction& action);

    // Highlights the badge, to show that something new is waiting.
    void SetNotificationEnabled(bool isEnabled);

    void OnCreate() override;
    void OnDestroy() override { _deviceChanged.End(); }

private:
    void UpdateDisplay(DeviceClass device, DeviceStyle style);
    void SetKeyText(std::string_view text);
    void SetKeySprite(const Sprite& sprite);
    void Show(bool isText, float width, float height);

    std::optional<Key> _key;
    std::optional<ControllerControl> _control;
    Subscription _deviceChanged;
};

} // namespace warren
