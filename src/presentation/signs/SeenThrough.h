#pragma once

#include "engine/Component.h"
#include "engine/Vector.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <vector>

namespace warren {

class EntityView;
class LevelView;

// What one must see shines softly through the tree, the wall, the crate or the hat that stands before it, but never
// through whoever stands on it. Of a crate only its contents do: its planks would seem to stand on the wall.
class SeenThrough final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    bool IsCovered(Vector2 center) const;
    bool IsStoodOn(const EntityView& ground) const;

    const LevelView* _view = nullptr;
    std::vector<Vector2> _covers; // where they stand; only used while it is drawn
    DrawList _figure;
};

} // namespace warren
