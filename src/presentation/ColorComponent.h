#pragma once

#include "core/Easer.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <optional>

namespace warren {

class LevelView;

// Tints an entity by its state, what burns chars until nothing is left of it, what is frozen is blue, and fades it.
class ColorComponent final : public ViewComponent {
public:
    // How far the entity can be seen through, from what it is now.
    void EaseTo(float alpha, float seconds, EaseFunction easeFunction);

    // The same for the message that stays over it, if it has one.
    void EaseMessageDisplayAlphaTo(float alpha, float seconds, EaseFunction easeFunction) const;

    void OnShow() override;
    void Animate(float seconds) override;

private:
    Color CurrentColor() const;

    Color _color = White;
    std::optional<FloatEaser> _alphaEaser;
    bool _isMachine = false; // which may break
};

namespace ColorableExtensions {

// Tints all that is seen of an entity, until it leaves its level. Nothing for one that is in none.
void SetColor(const LevelView& levelView, const LevelEntity& entity, Color color);

} // namespace ColorableExtensions

} // namespace warren
