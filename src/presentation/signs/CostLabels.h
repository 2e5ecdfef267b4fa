#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"
#include "presentation/ViewComponent.h"

#include <cstdint>

namespace warren {

class LevelView;

// Helps to debug the path finder: writes on each cell what it costs an enemy whose `displayCosts` is set. Does
// nothing in release builds.
class CostLabels final : public Component, public LevelDrawable {
public:
    void Watch(LevelView& view) { _view = &view; }

    void Draw(DrawList& list) override;

private:
    void DisplayCost(int32_t cost, Coordinate coordinate, DrawList& list) const;

    LevelView* _view = nullptr;
};

} // namespace warren
