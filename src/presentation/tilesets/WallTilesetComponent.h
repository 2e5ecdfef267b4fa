#pragma once

#include "engine/Event.h"
#include "engine/RecordFwd.h"
#include "presentation/tilesets/TilesetComponent.h"

namespace warren {

class FigureComponent;
struct Sprite;

// A wall is one picture for each set of open sides. Its neighbours let go of one that burns.
class WallTilesetComponent final : public TilesetComponent {
public:
    // Whether each theme has pictures of its own.
    bool isThemable = false;

    static const Record<WallTilesetComponent>& Settings();

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void Draw(DrawList& list) override;

private:
    struct Piece {
        const Sprite* sprite; // null where there is no such picture
        int32_t order;        // added to that of the wall
    };

    TileJoints FindJoints(const IEntityTracker* tracker) const override;
    void ShowTileset(Theme theme) override;

    FigureComponent* _figure = nullptr; // an empty one, which moves the pictures while the wall comes and goes
    std::vector<Piece> _pieces;         // the tile, then its corners
    const Sprite* _shadow = nullptr;    // on the ground beside it
    Subscription _onBurnChanged;
};

// "wall_metal_snow": what the names of the pictures of an entity begin with.
std::string TileAssetName(std::string_view entityName, bool isThemable, Theme theme);

} // namespace warren
