/*
 * Asks ShouldEmit() in each frame, and calls Play() or Stop() only when the answer changes, so
 * that a running effect isn't restarted. The particles follow Place() in each frame.
 */
#include "presentation/StateParticlesComponent.h"

#include "core/SharedRandom.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"

#include <algorithm>

namespace warren {

void StateParticlesComponent::OnShow() {
    // Together with the flag, this lets a view that is shown again start without old particles.
    _particles.Clear();
    _isEmitting = false;
}

Vector2 StateParticlesComponent::Place() const {
    return view->Center();
}

void StateParticlesComponent::Animate(float seconds) {
    const bool shouldEmit = ShouldEmit();
    if (shouldEmit != _isEmitting) {
        _isEmitting = shouldEmit;
        const ParticleTemplate* effect = view->level->GetMedia().Particles().Find(EffectName());
        // If the effect is missing, _isEmitting stays true, so it isn't looked up again until the
        // state changes.
        if (shouldEmit && effect)
            _particles.Play(*effect, SharedRandom::Generator());
        else
            _particles.Stop();
    }
    _particles.position = Place();
    _particles.Advance(seconds);
}

// Uses at least the Middle layer, so that the ground nearby doesn't cover particles that rise from the ground.
void StateParticlesComponent::Draw(DrawList& list) {
    DrawOrder order = view->Order();
    order.layer = std::max(order.layer, static_cast<int32_t>(SortingLayer::Middle));
    _particles.Draw(list, order);
}

} // namespace warren
