#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/PlayerAction.h"

#include <optional>
#include <string_view>

namespace warren {

struct Sprite;

// Shows beside a control which key, or which button of the controller in use, does the same. Made from the template
// "key_badge"; unseen until it is bound.
class KeyBadge final : public Component {
public:
    static constexpr float TextBadgeSize = 20;
    static constexpr float LongTextWidth = 40;
    static constexpr float ImageBadgeSize = 22;

    // For recordings, in which nobody holds the keys.
    static inline bool HideKeyBadges = false;

    // The one on or below the component's object; null when there is none.
    static KeyBadge* Of(const Component& control);

    void BindToPlayerAction(const PlayerAction& action);

    // As a mark that something new waits there.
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
