#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Vector.h"

namespace warren {

class BuilderStage;

// Lets its element hang at a place in the level, by the middle of its upper edge, wherever the view goes. The template
// puts it into the middle of the screen's upper edge.
class LevelHook final : public Component {
public:
    void Watch(BuilderStage& stage);

    // The view moves if that is needed to see all of it, with the tile above, in this part of the canvas.
    void HangAt(Vector2 place, Rect visible);

    void OnEnable() override { _size = {}; } // it may hang out of sight by now
    void OnDestroy() override { _viewMoved.End(); }

private:
    void Follow();

    BuilderStage* _stage = nullptr;
    Subscription _viewMoved;
    Vector2 _place;
    Vector2 _size; // when the view moved for it
    Rect _visible;
};

} // namespace warren
