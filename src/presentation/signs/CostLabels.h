#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"
#include "presentation/ViewComponent.h"

#include <cstdint>

namespace warren {

class LevelView;

// In debug builds, writes on each cell what it costs the enemies whose `displayCosts` is set.
class CostLabels final : public Component, public LevelDrawable {
public:
    void Watch(LevelView& view) { _view = &view; }

    void Draw(DrawList& list) override;

private:
    void DisplayCost(int32_t cost, Coordinate coordinate, DrawList& list) const;

    LevelView* _view = nullptr;
};

} // namespace warren
