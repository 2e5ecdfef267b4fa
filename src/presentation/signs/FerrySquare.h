#pragma once

#include "engine/Component.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelEntity;
class LevelView;

// Moving ground glides, but one steps from tile to tile: near the rabbit the tile lights up to which it takes who steps
// onto it now, and under way those beside it where one would get off.
class FerrySquare final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    void LightWayOn(DrawList& list, const LevelEntity& ferry, const LevelEntity& rabbit) const;
    void LightWaysOff(DrawList& list, const LevelEntity& ferry) const;
    void Light(DrawList& list, Vector2 center) const;

    const LevelView* _view = nullptr;
};

} // namespace warren
