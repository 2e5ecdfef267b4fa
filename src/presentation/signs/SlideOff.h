#pragma once

#include "engine/Component.h"
#include "engine/Vector.h"
#include "presentation/ViewComponent.h"

#include <array>

namespace warren {

class LevelEntity;
class LevelView;

// Nobody stops on ice by himself: beside some, or on it, the rabbit sees a red cross where a hop would carry it on into
// the liquid.
class SlideOff final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }

    // Whether it sees one.
    static bool Threatens(const LevelEntity& rabbit);

    void FixedUpdate() override;
    void Draw(DrawList& list) override;

private:
    struct Cross {
        Vector2 place;      // the last one
        float strength = 0; // from 0 to 1
    };

    const LevelView* _view = nullptr;
    std::array<Cross, 4> _crosses; // for each direction in which it may hop
};

} // namespace warren
