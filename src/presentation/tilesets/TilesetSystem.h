#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/graphics/Renderer.h"
#include "presentation/ViewComponent.h"

#include <vector>

namespace warren {

class LevelDefinition;
class LevelEntity;
class LevelView;

// Updates objects that join their neighbours, once per frame. Draws all land that stands still as a single piece.
class TilesetSystem final : public Component, public LevelDrawable {
public:
    // Call this before the first level is built.
    void Watch(LevelView& view);

    // From now on, uses `buffer` as a cache for drawing the land that stands still, and fills it again only after
    // changes. The buffer must live as long as the level is drawn.
    void KeepStillGroundIn(DrawBuffer& buffer);

    // Call this when the colour of the land has changed.
    void RedrawStillGround() { _isStillGroundOld = true; }

    // Marks the tile and its eight neighbours for an update.
    void QueueTilesetCoordinatesToUpdate(Coordinate coordinate) { _changedCoordinates.push_back(coordinate); }

    // Updates all marked tiles. Draw() does the same.
    void Refresh();
    // Updates the tile sets of all objects in the definition.
    void UpdateTilesetComponents(const LevelDefinition& levelDefinition);

    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    void OnChange(const LevelEntity& entity);
    std::vector<Coordinate> TakeChangedCoordinates();
    void UpdateTilesets();
    void DrawStillGround(DrawList& list) const;

    LevelView* _view = nullptr;
    std::vector<Coordinate> _changedCoordinates;
    std::vector<Coordinate> _changedGrounds;
    DrawBuffer* _stillGround = nullptr;
    bool _isStillGroundOld = false;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
