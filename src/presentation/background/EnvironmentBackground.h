#pragma once

#include "core/Coordinate.h"
#include "engine/Color.h"
#include "engine/Component.h"
#include "level/Theme.h"
#include "presentation/ViewComponent.h"

#include <vector>

namespace warren {

class LevelView;
struct Sprite;

// What surrounds and underlies the land: the abyss, the sand that shimmers through where it is shallow, and two layers
// of liquid that drift over each other.
class EnvironmentBackground final : public Component, public LevelDrawable {
public:
    void Watch(LevelView& levelView);

    // For a new level, and whenever ground came or went.
    void Configure(Theme theme);
    void UpdateSandSprites();

    bool HasSandSpriteAtCoordinate(Coordinate coordinate) const;

    // Behind everything.
    static Color GetLiquidColor(Theme theme);
    static Color FoamColor(Theme theme);

    void Draw(DrawList& list) override;

private:
    struct SandSprite {
        Coordinate coordinate;
        const Sprite* sprite;
    };

    LevelView* _levelView = nullptr;
    Theme _theme = Theme::Universal;
    const Sprite* _liquids[2] = {}; // the sand lies between them
    const Sprite* _light = nullptr; // sun and clouds on all that is flat
    std::vector<SandSprite> _sand;  // by coordinate
};

} // namespace warren
