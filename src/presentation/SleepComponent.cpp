#include "presentation/SleepComponent.h"

#include "core/SharedRandom.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/RabbitComponent.h"

namespace warren {

void SleepComponent::OnShow() {
    _particles.Clear();
    _isAsleep = false;
}

void SleepComponent::Animate(float seconds) {
    const bool isAsleep = RabbitComponentExtensions::IsAsleep(Entity());
    if (isAsleep != _isAsleep) {
        _isAsleep = isAsleep;
        const ParticleTemplate* effect = view->level->GetMedia().Particles().Find("SleepingParticles");
        if (isAsleep && effect)
            _particles.Play(*effect, SharedRandom::Generator());
        else
            _particles.Stop();
    }
    _particles.position = view->Center();
    _particles.Advance(seconds);
}

void SleepComponent::Draw(DrawList& list) {
    _particles.Draw(list, view->Order());
}

} // namespace warren
