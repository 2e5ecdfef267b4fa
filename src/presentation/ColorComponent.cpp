/*
 * Works out an entity's colour each frame as the product of two parts. The state colour, kept in
 * _color, glides towards what CurrentColor() finds in the simulation: burning, frozen, spent or
 * broken. The view's tint comes from outside through SetColor(), and its alpha can be driven by an
 * eased fade. Because the two parts are kept apart, a fade and a change of state can run at the
 * same time.
 */
#include "presentation/ColorComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr Color Frozen = {0.62f, 0.84f, 1, 1};
constexpr Color Spent = {0.56f, 0.52f, 0.58f, 1};

// Needs a switch or a piston: without a switch, the piston is used unchecked. CurrentColor() tests
// _isMachine first for that reason.
bool CannotActAnyMore(const LevelEntity& machine) {
    return machine.switchComponent ? machine.switchComponent->IsSpent() : machine.pistonComponent->IsBroken();
}

Color ColorOfState(const LevelEntity& entity) {
    constexpr float Charred = 0.2f;
    // Ice is never tinted: it has a colour of its own, and melts instead of charring.
    const bool isIce = entity.tileObject->materialType == MaterialType::Ice;
    const EffectComponent* fire = entity.burnableComponent;
    if (!isIce && fire && fire->isAffected && fire->isHurtByEffect && fire->effectDurationInTicks > 0) {
        // With a duration of 10 ticks, 10 ticks since the start give a share of 0.5 and a light of
        // 0.6. From 20 ticks on, the light stays at 0.2.
        const float share = static_cast<float>(fire->timeScaledTicksSinceAffected) / 2 /
                            static_cast<float>(fire->effectDurationInTicks);
        const float light = std::lerp(1.f, Charred, std::min(share, 1.f));
        return {light, light, light, 1};
    }
    return !isIce && FreezableComponentExtensions::IsAnimationFrozen(&entity) ? Frozen : White;
}

} // namespace

void ColorComponent::EaseTo(float alpha, float seconds, EaseFunction easeFunction) {
    // Replaces a fade that is still running, and starts from the alpha reached so far, so the
    // entity doesn't jump.
    _alphaEaser.emplace(view->tint.a, alpha, seconds, easeFunction);
}

void ColorComponent::EaseMessageDisplayAlphaTo(float alpha, float seconds, EaseFunction easeFunction) const {
    const auto* messages = view->level->GetComponent<LevelMessages>();
    if (MessageDisplay* display = messages ? messages->FindPermanentMessageDisplay(Entity()) : nullptr)
        display->EaseAlphaTo(alpha, seconds, easeFunction);
}

void ColorComponent::OnShow() {
    _isMachine = Entity().switchComponent || Entity().pistonComponent;
    _color = White;
    _alphaEaser.reset();
}

Color ColorComponent::CurrentColor() const {
    const Color color = ColorOfState(Entity());
    return _isMachine && CannotActAnyMore(Entity()) ? color * Spent : color;
}

void ColorComponent::Animate(float seconds) {
    if (_alphaEaser) {
        view->tint.a = _alphaEaser->Update(seconds);
        if (_alphaEaser->IsComplete())
            _alphaEaser.reset();
    }

    // A frame of 1/60 second gives a weight of 0.2. The cap of 1 keeps a frame longer than 1/12
    // second from overshooting the target.
    constexpr float ChangesPerSecond = 12;
    if (!DestroyComponentExtensions::IsDestroyed(&Entity())) // a destroyed entity keeps its colour: black if it burnt
        _color = Mix(_color, CurrentColor(), std::min(seconds * ChangesPerSecond, 1.f));
    view->color = _color * view->tint;
}

void ColorableExtensions::SetColor(const LevelView& levelView, const LevelEntity& entity, Color color) {
    // Replaces the alpha as well, but a fade that is still running writes its own alpha again in
    // the next Animate().
    if (EntityView* view = levelView.FindView(entity))
        view->tint = color;
}

} // namespace warren
