#pragma once

#include "engine/Component.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// Marks the tiles around a bomb in red while its fuse burns.
class BlastRangeMarker final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    const LevelView* _view = nullptr;
};

} // namespace warren
