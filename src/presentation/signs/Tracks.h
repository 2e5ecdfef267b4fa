#pragma once

#include "engine/Component.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelView;

// Shows the paths of everything that moves back and forth. Saws have a groove in the ground. Moving ground has dots in
// the liquid, and pale shapes where it turns back, because the player gets on and off there.
class Tracks final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    const LevelView* _view = nullptr;
};

} // namespace warren
