#pragma once

#include "engine/Component.h"
#include "engine/graphics/SpriteCache.h"
#include "engine/input/Controller.h"

#include <array>
#include <vector>

namespace warren {

// The button icons for one family of controllers.
class DeviceIconMapping {
public:
    struct IconMapping {
        ControllerControl control;
        const Sprite* sprite;
    };

    const SpriteAtlas* spriteAtlas = nullptr;
    std::vector<DeviceStyle> deviceStyles;
    std::vector<IconMapping> iconMappings; // sorted by control

    void MapIcons();

    // Null if there is no icon.
    const Sprite* GetSprite(ControllerControl control) const;
};

// Finds the icon that shows a button as it looks on the player's controller.
class DeviceIconManager final : public Component {
public:
    std::vector<DeviceIconMapping> deviceIconMappings;

    void LoadDefaultMappings(const SpriteCache& sprites);

    // Buttons that look the same on all controllers have a single icon, stored under DeviceStyle::Unknown. Null if
    // there is no icon.
    const Sprite* GetSprite(DeviceStyle style, ControllerControl control) const;

private:
    const DeviceIconMapping* Find(DeviceStyle style) const;
};

} // namespace warren
