#pragma once

#include "engine/Event.h"
#include "engine/RecordFwd.h"
#include "presentation/tilesets/TilesetComponent.h"

namespace warren {

class FigureComponent;
struct Sprite;

// Draws a wall, with a sprite for each combination of open sides. A burning wall isn't joined to its neighbours.
class WallTilesetComponent final : public TilesetComponent {
public:
    // Whether each theme has its own sprites.
    bool isThemable = false;

    static const Record<WallTilesetComponent>& Settings();

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void Draw(DrawList& list) override;

private:
    struct Piece {
        const Sprite* sprite; // null if there is no such sprite
        int32_t order;        // added to the drawing order of the wall
    };

    TileJoints FindJoints(const IEntityTracker* tracker) const override;
    void ShowTileset(Theme theme) override;

    FigureComponent* _figure = nullptr; // has no sprites, but moves those of the wall while it appears or disappears
    std::vector<Piece> _pieces;         // the wall, then its corners
    const Sprite* _shadow = nullptr;    // the shadow on the ground beside the wall
    Subscription _onBurnChanged;
};

// The prefix of the entity's sprite names, such as "wall_metal_snow".
std::string TileAssetName(std::string_view entityName, bool isThemable, Theme theme);

} // namespace warren
