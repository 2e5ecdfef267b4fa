#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Vector.h"

#include <optional>

namespace warren {

class BuilderStage;
class Canvas;

// Lets its element hang at a place in the level, by the middle of its upper edge, wherever the view goes. The template
// puts it into the middle of the screen's upper edge. A screen that is low has no room below the tile, so that the
// level would be pushed out of sight: there it stands beside it.
class LevelHook final : public Component {
public:
    void Watch(BuilderStage& stage);

    // The view moves if that is needed to see all of it, with the tile above, in this part of the canvas. It comes back
    // when the element goes, unless the player has moved it since.
    void HangAt(Vector2 place, Rect visible);

    void OnCreate() override;
    void OnEnable() override { _size = {}; } // it may hang out of sight by now
    void OnDisable() override;
    void OnDestroy() override { _viewMoved.End(); }

private:
    void Follow() const;
    Rect TileAt(Vector2 place) const;
    // The middle of its upper edge, on the canvas.
    Vector2 PlaceBeside(Rect tile) const;
    void Reveal(Rect rect);

    BuilderStage* _stage = nullptr;
    Canvas* _canvas = nullptr;
    Subscription _viewMoved;
    Vector2 _place;
    Vector2 _size; // when the view moved for it
    Rect _visible;
    std::optional<Vector2> _viewBefore;
    Vector2 _viewSince;
};

} // namespace warren
