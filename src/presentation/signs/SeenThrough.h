#pragma once

#include "engine/Component.h"
#include "engine/Vector.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <vector>

namespace warren {

class EntityView;
class LevelView;

// What one must see shines softly through the tree, the crate or the hat that stands before it, but never through
// whoever stands on it. Through a wall only what is small does, and of a crate only its contents: the rest looks over
// the wall, and would seem to stand on it.
class SeenThrough final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    struct Cover {
        Vector2 place;
        bool isWall;
    };

    bool IsCovered(const EntityView& view) const;
    bool IsStoodOn(const EntityView& ground) const;

    const LevelView* _view = nullptr;
    std::vector<Cover> _covers; // only used while it is drawn
    DrawList _figure;
};

} // namespace warren
