#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector.h"
#include "presentation/ViewComponent.h"

#include <vector>

namespace warren {

class LevelView;
struct Sprite;

// Plants in the shallow liquid beside the land.
class Shore final : public Component, public LevelDrawable {
public:
    // Call this before the first level is built.
    void Watch(LevelView& levelView);

    void OnDestroy() override { _setUps.End(); }
    void Draw(DrawList& list) override;

private:
    struct Plant {
        const Sprite* sprite;
        Vector2 place;
    };

    void Grow();

    LevelView* _levelView = nullptr;
    Subscription _setUps;
    std::vector<Plant> _plants;
};

} // namespace warren
