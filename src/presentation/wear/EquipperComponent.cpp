/*
 * Puts an item on a character and plays its two effects: an idle sparkle that is animated each
 * frame, and a burst on demand. EquipItem resets the state and requests both effects, which arrive
 * separately through callbacks. Animate starts the sparkle once it has been loaded and the wearer
 * has arrived, and from then on moves it along with a bone of the figure. Hiding the view takes
 * the item off through EquipItem as well.
 */
#include "presentation/wear/EquipperComponent.h"

#include "core/SharedRandom.h"
#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/sound/AudioSystemExtensions.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"

namespace warren {

void EquipperComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void EquipperComponent::OnShow() {
    if (&Entity() == view->level->Environment().localPlayer)
        EquipItem("ring", view->level->outfit.ring);
}

void EquipperComponent::EquipItem(std::string_view itemClass, std::string_view skinName) {
    // The number must change before LoadTemplate captures it, because a callback may run
    // immediately. If a ring was request 4, taking it off makes the number 5, and art that arrives
    // for request 4 is dropped.
    ++_request;
    _idle.reset();
    _burst.reset();
    _isIdling = _wasDestroyed = false;
    _alpha = FloatEaser(1, 1, 0, EaseFunction::Linear);
    _isEquipped = !skinName.empty();
    if (!_isEquipped)
        return;
    const std::string name = std::string(itemClass) + "_" + std::string(skinName);
    LoadTemplate(name + "_particle_idle", _idle);
    LoadTemplate(name + "_particle_burst", _burst);
}

void EquipperComponent::EaseAlpha(float alpha, float seconds, EaseFunction easeFunction) {
    // Starts from the current value, so that the alpha doesn't jump if this interrupts another
    // fade.
    _alpha = FloatEaser(_alpha.current, alpha, seconds, easeFunction);
}

// Loads an effect into `effect`, which must be a member of this object. Ignores the loaded effect if another item has
// been put on in the meantime.
void EquipperComponent::LoadTemplate(const std::string& name, std::optional<RingEffect>& effect) {
    view->level->GetMedia().remoteArt->LoadEffect(
        name, [self = Ref(this), request = _request, &effect](const std::optional<RingEffect>& loaded) {
            // `self` is tested first: `effect` refers to a member, which is gone if this object
            // is.
            if (self && self->_request == request)
                effect = loaded;
        });
}

DrawOrder EquipperComponent::OrderOf(const RingEffect& effect) const {
    DrawOrder order = view->Order();
    if (effect.sortingLayerName)
        order.layer = static_cast<int32_t>(*effect.sortingLayerName);
    // With a fudge of -1, an order of 50 becomes 49, just behind the wearer.
    order.order += effect.sortFudge;
    return order;
}

bool EquipperComponent::PlayBurst() {
    auto* particles = view->level->GetComponent<LevelParticles>();
    // A burst that hasn't been loaded yet counts as none. The sound is played only if the
    // particles have started.
    if (!_burst || !particles ||
        !particles->PlayOn(Entity(), _burst->boneToFollow, _burst->particles, OrderOf(*_burst)))
        return false;
    if (!_burst->audioClip.empty())
        AudioSystemExtensions::PlayOneOffSoundEffect(Entity(), _burst->audioClip);
    return true;
}

// Starts the particles once the wearer has appeared in the level and has left the portal. Fades them out when the
// wearer is destroyed.
void EquipperComponent::UpdateIdleParticles() {
    const SkeletonAnimationComponent* animations = Entity().skeletonAnimationComponent;
    const bool isInPortal = _figure->isHidden || _figure->playsInstead;
    const bool hasArrived = (!animations || animations->HasCompletedSpawn()) && !isInPortal;
    if (!_isIdling && _idle && hasArrived && !_wasDestroyed) {
        if (const ParticleTemplate* effect = view->level->GetMedia().Particles().Find(_idle->particles))
            _idleParticles.Play(*effect, SharedRandom::Generator());
        _idleOrder = OrderOf(*_idle);
        // Set even if the particles weren't found, so that they aren't looked up again in each
        // frame.
        _isIdling = true;
    }
    if (!_wasDestroyed && DestroyComponentExtensions::IsDestroyed(&Entity())) {
        // Keeps the sparkle from starting if its effect arrives after the wearer was destroyed.
        // `_isIdling` stays set, so that a sparkle that has already begun is still advanced and
        // drawn while it fades.
        _wasDestroyed = true;
        _idleParticles.Stop();
    }
}

void EquipperComponent::Animate(float seconds) {
    if (!_isEquipped)
        return;
    UpdateIdleParticles();
    _alpha.Update(seconds);
    // `_idle` has a value whenever `_isIdling` is set: EquipItem clears both, and the sparkle
    // starts only with a loaded effect.
    if (_isIdling) {
        _idleParticles.SetColor(view->tint * Color{1, 1, 1, _alpha.current});
        _idleParticles.position = _figure->GetBonePosition(_idle->boneToFollow);
        _idleParticles.Advance(seconds);
    }
}

void EquipperComponent::Draw(DrawList& list) {
    if (_isIdling && !_figure->isHidden)
        _idleParticles.Draw(list, _idle->useStaticSortingOrder ? _idleOrder : OrderOf(*_idle));
}

} // namespace warren
