#pragma once

#include "presentation/tilesets/GroundCornersDisplay.h"
#include "presentation/tilesets/TilesetComponent.h"

#include <functional>

namespace warren {

// Draws land. There is an animation with four layers for each combination of open sides. All foam on
// the screen moves in step.
class GroundTilesetComponent final : public TilesetComponent {
public:
    enum LayerRendererIndex { Depth, Foam, GroundShadow, Surface };

    // Draws the surface of land that doesn't move. Draw() leaves it out, because TilesetSystem draws it only once and
    // reuses the result until the land changes.
    void DrawStill(DrawList& list) const { DrawLayers(list, true); }

    void OnHide() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

    TilesetInfo GetTilesetInfo() const override;

private:
    TileJoints FindJoints(const IEntityTracker* tracker) const override;
    void ShowTileset(Theme theme) override;
    void UpdateDepthSprite(std::string_view skin);
    float UniversalFoamTime() const;
    bool IsStillLayer(const SpriteAnimator::Layer& layer) const;
    void DrawLayers(DrawList& list, bool isStill) const;
    void DrawInLightOfEach(DrawList& list, Direction8 corner, const std::function<void(Color)>& draw) const;

    SpriteAnimator _animator;
    GroundCornersDisplay _corners;
    float _foamDuration = 0; // in seconds
    bool _isStill = false;
    Color _stillColor = White;            // the colour in which the land was last drawn
    const Sprite* _depthSprite = nullptr; // darker liquid below the land
    std::string _depthSpriteName;
    std::optional<int32_t> _depthSortOrder;
};

} // namespace warren
