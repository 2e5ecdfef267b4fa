#pragma once

#include "presentation/tilesets/GroundCornersDisplay.h"
#include "presentation/tilesets/TilesetComponent.h"

namespace warren {

// Draws something that covers the ground and joins its own kind, with an animation for each combination of open sides.
// When the simulation plays an animation on the entity, shows that instead.
class SpriteAnimationTilesetComponent : public TilesetComponent {
public:
    void OnHide() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

protected:
    TileJoints FindJoints(const IEntityTracker* tracker) const override;
    void ShowTileset(Theme theme) override;

private:
    SpriteAnimator _animator;
    GroundCornersDisplay _corners;
    std::string _playing; // the last animation that the simulation played
};

// Ice joins only ice that is still frozen.
class GroundIceTilesetComponent final : public SpriteAnimationTilesetComponent {
protected:
    TileJoints FindJoints(const IEntityTracker* tracker) const override;
};

} // namespace warren
