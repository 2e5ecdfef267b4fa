#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/graphics/Renderer.h"
#include "presentation/ViewComponent.h"

#include <memory>
#include <set>
#include <vector>

namespace warren {

class LevelEntity;
class LevelView;

// Keeps what joins its neighbours up to date, once a frame, and draws the land that stands still as one piece.
class TilesetSystem final : public Component, public LevelDrawable {
public:
    // Before the first level is built.
    void Watch(LevelView& view);

    // From now on the graphics card keeps the land between its changes. There must be a current context until this
    // component has gone.
    void KeepOnGraphicsCard();

    // The tile and its eight neighbours.
    void QueueAround(Coordinate coordinate);

    void OnDestroy() override;
    void Draw(DrawList& list) override;

private:
    void UpdateTilesets();
    void DrawStillGround(DrawList& list) const;

    LevelView* _view = nullptr;
    std::set<Coordinate> _queuedCoordinates;
    std::unique_ptr<DrawBuffer> _stillGround;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
