#pragma once

#include "engine/Component.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// Moving ground glows as long as a step takes the rabbit on board.
class FerryStepMarker final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    const LevelView* _view = nullptr;
};

} // namespace warren
