#pragma once

#include "engine/Component.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

namespace warren {

class EntityView;
class LevelView;

// What can be taken, and whoever moves, shines softly through the hat of a rabbit that stands before it. All else in a
// level is drawn so low that it hides nothing.
class HatTransparency final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    const EntityView* HatWearer() const;

    const LevelView* _view = nullptr;
    DrawList _figure; // only used while it is drawn
};

} // namespace warren
