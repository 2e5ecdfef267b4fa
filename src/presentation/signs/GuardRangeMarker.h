#pragma once

#include "engine/Component.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// A ring around each guard shows from where he begins to chase the rabbit, while that is near.
class GuardRangeMarker final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    const LevelView* _view = nullptr;
};

} // namespace warren
