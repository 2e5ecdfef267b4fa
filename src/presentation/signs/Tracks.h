#pragma once

#include "engine/Component.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// Where things go that move to and fro: a saw has worn a groove into the ground, and moving ground leaves dots in the
// liquid and pale shapes where it turns back, for there one gets on and off.
class Tracks final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    const LevelView* _view = nullptr;
};

} // namespace warren
