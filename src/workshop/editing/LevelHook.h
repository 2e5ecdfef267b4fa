#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Vector.h"

#include <optional>

namespace warren {

class BuilderStage;
class Canvas;

// Attaches its element to a position in the level, by the center of its upper edge, also while the view moves. On low
// screens there isn't enough space below a tile, so the element is shown beside it. The template must anchor the
// element at the top center of the screen.
class LevelHook final : public Component {
public:
    void Watch(BuilderStage& stage);

    // Attaches the element to `place`. Moves the view if the element or its tile would be outside `visible`, a part of
    // the canvas. The view moves back when the element is hidden, unless the player has moved the view.
    void HangAt(Vector2 place, Rect visible);

    void OnCreate() override;
    void OnEnable() override { _size = {}; } // so that HangAt() checks the view again
    void OnDisable() override;
    void OnDestroy() override { _viewMoved.End(); }

private:
    void Follow() const;
    Rect TileAt(Vector2 place) const;
    // Returns where the center of the element's upper edge must be, on the canvas, to show the element beside the tile.
    Vector2 PlaceBeside(Rect tile) const;
    void Reveal(Rect rect);

    BuilderStage* _stage = nullptr;
    Canvas* _canvas = nullptr;
    Subscription _viewMoved;
    Vector2 _place;
    Vector2 _size; // size of the element when HangAt() last checked the view
    Rect _visible;
    std::optional<Vector2> _viewBefore;
    Vector2 _viewSince;
};

} // namespace warren
