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

// Keeps what joins its neighbours up to date, once a frame, and draws the land that stands still as one piece.
class TilesetSystem final : public Component, public LevelDrawable {
public:
    // Before the first level is built.
    void Watch(LevelView& view);

    // From now on the land is kept there between its changes, as long as it is drawn.
    void KeepStillGroundIn(DrawBuffer& buffer);

    // When its colour has changed.
    void RedrawStillGround() { _isStillGroundOld = true; }

    // The tile and its eight neighbours.
    void QueueTilesetCoordinatesToUpdate(Coordinate coordinate) { _changedCoordinates.push_back(coordinate); }

    // Everything joins what is beside it now. Drawing does the same.
    void Refresh();
    // Re-tiles the entities of every object in the definition.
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
