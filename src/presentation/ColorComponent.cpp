#include "presentation/ColorComponent.h"

#include "entities/LevelEntity.h"
#include "entities/destruction/BurnableComponent.h"
#include "entities/destruction/FreezableComponent.h"
#include "presentation/EntityView.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr Color Frozen = {0.62f, 0.84f, 1, 1};

Color ColorFor(const LevelEntity& entity) {
    constexpr float Charred = 0.2f;
    const EffectComponent* fire = entity.burnableComponent;
    if (fire && fire->isAffected && fire->isHurtByEffect && fire->effectDurationInTicks > 0) {
        const float share = static_cast<float>(fire->timeScaledTicksSinceAffected) / 2 /
                            static_cast<float>(fire->effectDurationInTicks);
        const float light = std::lerp(1.f, Charred, std::min(share, 1.f));
        return {light, light, light, 1};
    }
    const bool isIce = entity.tileObject->materialType == MaterialType::Ice; // it has its colour already
    return !isIce && FreezableComponentExtensions::IsAnimationFrozen(&entity) ? Frozen : White;
}

} // namespace

void ColorComponent::Animate(float seconds) {
    constexpr float ChangesPerSecond = 12;
    const Color wanted = ColorFor(Entity());
    const float share = std::min(seconds * ChangesPerSecond, 1.f);
    _color = {std::lerp(_color.r, wanted.r, share), std::lerp(_color.g, wanted.g, share),
              std::lerp(_color.b, wanted.b, share), 1};
    view->color = _color;
}

} // namespace warren
