#pragma once

#include "engine/Component.h"
#include "engine/Vector.h"
#include "presentation/ViewComponent.h"

namespace warren {

class LevelEntity;
class LevelView;

// Moving ground glides, but one steps from tile to tile: it lights up as long as a step takes the rabbit on board, or
// the crate that it pushes ahead. So does the place to which it pushes a crate that was on board, and under way the
// land where one can get off.
class FerrySquare final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    void LightWayOn(DrawList& list, const LevelEntity& ferry, const LevelEntity& rabbit) const;
    void LightWaysOff(DrawList& list, const LevelEntity& ferry, const LevelEntity& rabbit) const;
    void Light(DrawList& list, Vector2 center) const;

    const LevelView* _view = nullptr;
};

} // namespace warren
