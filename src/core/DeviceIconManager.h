#pragma once

#include "engine/Component.h"
#include "engine/graphics/SpriteCache.h"
#include "engine/input/Controller.h"

#include <array>
#include <vector>

namespace warren {

// The glyphs of one family of controllers.
class DeviceIconMapping {
public:
    struct IconMapping {
        ControllerControl control;
        const Sprite* sprite;
    };

    const SpriteAtlas* spriteAtlas = nullptr;
    std::vector<DeviceStyle> deviceStyles;
    std::vector<IconMapping> iconMappings; // by control

    void MapIcons();

    // Null when there is none.
    const Sprite* GetSprite(ControllerControl control) const;
};

// Knows how each button looks on the controller in the player's hands.
class DeviceIconManager final : public Component {
public:
    std::vector<DeviceIconMapping> deviceIconMappings;

    void LoadDefaultMappings(const SpriteCache& sprites);

    // A glyph that looks alike on all controllers is drawn once, for the unknown style. Null when there is none.
    const Sprite* GetSprite(DeviceStyle style, ControllerControl control) const;

private:
    const DeviceIconMapping* Find(DeviceStyle style) const;
};

} // namespace warren
