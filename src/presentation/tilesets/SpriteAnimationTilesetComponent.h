#pragma once

#include "presentation/tilesets/GroundCornersDisplay.h"
#include "presentation/tilesets/TilesetComponent.h"

namespace warren {

// What covers the ground and joins its own kind: a flip-book for each set of open sides. Once the simulation plays an
// animation on the entity, that takes its place.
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
    std::string _playing; // what the simulation wanted last
};

// Ice joins only what is still frozen.
class GroundIceTilesetComponent final : public SpriteAnimationTilesetComponent {
protected:
    TileJoints FindJoints(const IEntityTracker* tracker) const override;
};

} // namespace warren
