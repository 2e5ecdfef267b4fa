#pragma once

#include "engine/Component.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

namespace warren {

class EntityView;
class LevelView;

// Makes items and characters visible through the hat of a rabbit that stands in front of them. Nothing but hats is
// high enough to hide them.
class HatTransparency final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    const EntityView* HatWearer() const;

    const LevelView* _view = nullptr;
    DrawList _figure; // only used in Draw(); kept as a member to reuse its memory
};

} // namespace warren
