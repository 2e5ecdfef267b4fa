/*
 * Checks the effect in every update and, once it has ended, raises the event before destroying the
 * object, so that listeners can still use the effect.
 */
#include "core/ParticleSystemAutoDestroy.h"

#include "engine/Scene.h"
#include "engine/graphics/ParticleSystem.h"

namespace warren {

void ParticleSystemAutoDestroy::OnStart() {
    _particleSystem = GetComponent<ParticleSystem>();
}

void ParticleSystemAutoDestroy::Update() {
    if (!_particleSystem || _particleSystem->IsAlive())
        return;
    onDestroy.Raise(_particleSystem.Get());
    DoDestroy();
}

void ParticleSystemAutoDestroy::DoDestroy() {
    GetScene().Destroy(Owner());
}

} // namespace warren
