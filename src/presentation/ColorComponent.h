#pragma once

#include "core/Easer.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <optional>

namespace warren {

class LevelView;

// Tints an entity by its state, and fades it in or out. A burning entity gets darker until it is
// destroyed, a frozen one is blue.
class ColorComponent final : public ViewComponent {
public:
    // Fades the entity from its current alpha to `alpha`.
    void EaseTo(float alpha, float seconds, EaseFunction easeFunction);

    // Fades the permanent message above the entity, if it has one.
    void EaseMessageDisplayAlphaTo(float alpha, float seconds, EaseFunction easeFunction) const;

    void OnShow() override;
    void Animate(float seconds) override;

private:
    Color CurrentColor() const;

    Color _color = White;
    std::optional<FloatEaser> _alphaEaser;
    bool _isMachine = false; // whether the entity is a switch or a piston, which can break
};

namespace ColorableExtensions {

// Tints the entity until it leaves the level. Does nothing if the entity isn't shown.
void SetColor(const LevelView& levelView, const LevelEntity& entity, Color color);

} // namespace ColorableExtensions

} // namespace warren
