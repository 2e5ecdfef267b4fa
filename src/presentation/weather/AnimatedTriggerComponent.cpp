/*
 * Lets an entity react visibly when something that can move touches it or leaves it. Both
 * components ask the collision code in each frame whether there is contact, and neither receives
 * events. For figures, the answer goes to a TriggerAnimation, which tracks the progress and poses
 * the active rig; for sprite animations, a remembered flag is enough, because the display plays
 * the clip on its own.
 */
#include "presentation/weather/AnimatedTriggerComponent.h"

#include "engine/Record.h"
#include "engine/SceneObject.h"
#include "presentation/FigureComponent.h"
#include "presentation/sprites/SpriteAnimationDisplay.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace warren {

namespace {

// Contact alone isn't enough: only entities with a movementComponent count, so that a fixed
// neighbour doesn't set off the animation.
bool IsTouched(const LevelEntity& entity) {
    std::vector<LevelEntity*> found;
    CollisionComponentExtensions::FindEntitiesInContact(&entity, found);
    return std::ranges::any_of(found, [](const LevelEntity* other) { return other->movementComponent != nullptr; });
}

} // namespace

const Record<AnimatedTriggerComponent>& AnimatedTriggerComponent::Settings() {
    static const Record<AnimatedTriggerComponent> Fields = {
        Component::Settings(),
        {"triggerEnterAnimationName", &AnimatedTriggerComponent::triggerEnterAnimationName},
        {"triggerExitAnimationName", &AnimatedTriggerComponent::triggerExitAnimationName},
    };
    return Fields;
}

void AnimatedTriggerComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void AnimatedTriggerComponent::OnShow() {
    // A fresh object drops the state and time of an earlier use. The names are copied here, so a
    // change to the fields takes effect only at the next OnShow.
    _animation = TriggerAnimation();
    _animation.enterName = triggerEnterAnimationName;
    _animation.exitName = triggerExitAnimationName;
    _animation.idleName.clear(); // no idle animation here, because the FigureComponent plays one
}

void AnimatedTriggerComponent::Animate(float seconds) {
    Rig* rig = _figure->ActiveRig();
    if (!rig)
        return;
    // The order matters: SetTouched may switch the animation and set its time to 0, Advance then
    // adds this frame, and Apply poses the rig with the result.
    _animation.SetTouched(IsTouched(Entity()));
    _animation.Advance(seconds, rig->Data());
    _animation.Apply(*rig);
}

const Record<SpriteAnimatorTriggerComponent>& SpriteAnimatorTriggerComponent::Settings() {
    static const Record<SpriteAnimatorTriggerComponent> Fields = {
        Component::Settings(),
        {"triggerEnterAnimationName", &SpriteAnimatorTriggerComponent::triggerEnterAnimationName},
        {"triggerExitAnimationName", &SpriteAnimatorTriggerComponent::triggerExitAnimationName},
    };
    return Fields;
}

void SpriteAnimatorTriggerComponent::OnCreate() {
    _display = GetComponent<SpriteAnimationDisplay>();
}

void SpriteAnimatorTriggerComponent::Animate(float) {
    const bool isTouched = IsTouched(Entity());
    // Stores the new value and compares the old one in one step, so a clip starts once per change
    // and not in each frame of a long contact.
    if (std::exchange(_isTouched, isTouched) == isTouched)
        return;
    const std::string& name = isTouched ? triggerEnterAnimationName : triggerExitAnimationName;
    if (!name.empty())
        _display->PlayOnce(name);
}

} // namespace warren
